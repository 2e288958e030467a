import { configStore, effectiveTheme } from '../state/config-store';

/** The logo, in the form that suits the theme. */
export function Brand() {
  const theme = configStore.useValue(({ config }) => effectiveTheme(config));
  const image = theme === 'dark' ? './vantrel-logo-dark.png' : './vantrel-logo.png';
  return <img className="brand" src={image} alt="Vantrel 4D" width={121} height={26} />;
}
