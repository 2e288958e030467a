export function CertificateView() {
  return null;
}
