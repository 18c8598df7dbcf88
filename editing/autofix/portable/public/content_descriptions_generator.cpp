#include <Eigen/Dense>
#include <cmath>
#include <fstream>
#include <ostream>

// Writes the contents that the autofix tells apart to the file that is its argument, as an ImageContentDescriptionSet.
//
// A picture's features are the shares of its pixels that are dark, middling and bright, in red, green and blue. The
// means and the normalisers were measured; the covariances are modelled to agree with them:
// - Within a channel the shares sum to 1, so more of one is less of the others.
// - The channels of a photo darken together, those that lie closer in the spectrum more so.
// - The normaliser settles how far pictures of a kind lie from their mean.

namespace {

constexpr int kBins = 3, kDimension = 3 * kBins;

using Vector = Eigen::Matrix<double, kDimension, 1>;
using Matrix = Eigen::Matrix<double, kDimension, kDimension>;

struct Content {
  const char* name;
  double mean[kDimension];
  double normalizer;
  // How far pictures lie from the mean, as a factor of the shares' own covariance; 0 where the normaliser settles it.
  // The shares of the night's mean sum to a little less than 1, so that the sums need a spread too. The normaliser
  // settles that one; the shares' is kept so small that photos taken by day, but too dark, don't count as night.
  double spread;
};

constexpr Content kContents[] = {
    {"indoors", {0.3434, 0.3314, 0.3252, 0.4446, 0.3335, 0.2219, 0.5542, 0.3299, 0.1159}, 134.36494, 0},
    {"landscape", {0.3480, 0.4478, 0.2042, 0.2711, 0.4892, 0.2397, 0.4085, 0.3040, 0.2874}, 83.995132, 0},
    {"night", {0.7739, 0.1384, 0.0836, 0.8623, 0.0810, 0.0518, 0.8751, 0.0767, 0.0423}, 2035994.9, 0.03},
    {"outdoors", {0.3203, 0.3666, 0.3131, 0.3224, 0.3784, 0.2992, 0.3259, 0.3841, 0.2900}, 831.53223, 0},
};

constexpr double kChannelCorrelation[3][3] = {{1, 0.9, 0.75}, {0.9, 1, 0.9}, {0.75, 0.9, 1}};

// Some eigenvalues of a covariance are 0, but for rounding.
Vector NonZeroEigenvalues(const Eigen::SelfAdjointEigenSolver<Matrix>& covariance) {
  const double least = 1e-9 * covariance.eigenvalues().maxCoeff();
  return covariance.eigenvalues().unaryExpr([least](double value) { return value > least ? value : 0; });
}

// The square root of the covariance that shares with this mean have, since they sum to 1.
Eigen::Matrix3d RootOfCovariance(Eigen::Vector3d mean) {
  mean /= mean.sum();
  const Eigen::Matrix3d covariance = Eigen::Matrix3d(mean.asDiagonal()) - mean * mean.transpose();
  const Eigen::SelfAdjointEigenSolver<Eigen::Matrix3d> solver(covariance);
  const Eigen::Vector3d roots = solver.eigenvalues().cwiseMax(0).cwiseSqrt();
  return solver.eigenvectors() * roots.asDiagonal() * solver.eigenvectors().transpose();
}

Matrix Covariance(const Content& content) {
  Matrix shape;
  for (int a = 0; a < 3; ++a) {
    for (int b = 0; b < 3; ++b) {
      const Eigen::Vector3d mean_a(content.mean + kBins * a), mean_b(content.mean + kBins * b);
      shape.block<kBins, kBins>(kBins * a, kBins * b) =
          kChannelCorrelation[a][b] * RootOfCovariance(mean_a) * RootOfCovariance(mean_b);
    }
  }
  shape = (shape + shape.transpose().eval()) / 2;

  // normalizer = 1 / sqrt((2 pi)^n * product of the non-zero eigenvalues)
  const double product = std::pow(2 * M_PI, -kDimension) / (content.normalizer * content.normalizer);
  const Vector eigenvalues = NonZeroEigenvalues(Eigen::SelfAdjointEigenSolver<Matrix>(shape));
  const int rank = static_cast<int>((eigenvalues.array() > 0).count());
  const double product_of_shape = (eigenvalues.array() > 0).select(eigenvalues, 1).prod();
  if (content.spread == 0) return std::pow(product / product_of_shape, 1.0 / rank) * shape;
  const double spread_of_sums = product / (std::pow(content.spread, rank) * product_of_shape);
  return content.spread * shape + Matrix::Constant(spread_of_sums / kDimension);
}

Matrix PseudoInverse(const Matrix& covariance) {
  const Eigen::SelfAdjointEigenSolver<Matrix> solver(covariance);
  const Vector inverses = NonZeroEigenvalues(solver).unaryExpr([](double value) { return value > 0 ? 1 / value : 0; });
  return solver.eigenvectors() * inverses.asDiagonal() * solver.eigenvectors().transpose();
}

// The lower-triangular factor; a dependent column is 0.
Matrix CholeskyFactor(Matrix rest) {
  Matrix factor = Matrix::Zero();
  for (int i = 0; i < kDimension; ++i) {
    if (rest(i, i) <= 1e-12) continue;
    factor.col(i).tail(kDimension - i) = rest.col(i).tail(kDimension - i) / std::sqrt(rest(i, i));
    rest -= factor.col(i) * factor.col(i).transpose();
  }
  return factor;
}

template <class AnyMatrix>
void Write(const char* name, const AnyMatrix& matrix, std::ostream& text) {
  text << "    " << name << " { rows: " << matrix.rows() << " cols: " << matrix.cols() << " values: [";
  const char* separator = "";
  for (int row = 0; row < matrix.rows(); ++row) {
    for (int col = 0; col < matrix.cols(); ++col, separator = ", ") text << separator << matrix(row, col);
  }
  text << "] }\n";
}

void Write(const Content& content, std::ostream& text) {
  const Matrix covariance = Covariance(content);
  text << "descriptions {\n  name: '" << content.name << "'\n  gaussian {\n";
  text << "    dimension: " << kDimension << " normalizer: " << content.normalizer << '\n';
  Write("mean", Vector(content.mean), text);
  Write("covariance", covariance, text);
  Write("inverse_covariance", PseudoInverse(covariance), text);
  Write("covariance_factor", CholeskyFactor(covariance), text);
  text << "  }\n}\n";
}

}  // namespace

int main(int, char** arguments) {
  std::ofstream text(arguments[1]);
  text.precision(17);
  text << "# proto-file: brisel/editing/autofix/public/heuristic_autofix.proto\n"
          "# proto-message: brisel_editing_autofix.ImageContentDescriptionSet\n";
  text << "color_space: 'RGB' histogram_bins: " << kBins << '\n';
  for (const Content& content : kContents) Write(content, text);
  return text.flush() ? 0 : 1;
}
