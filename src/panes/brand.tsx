/*
 * Draws a logo from an image file chosen by name and theme; in the dark theme "-dark" is added
 * before ".png".
 */
import type { ComponentProps } from 'react';
import { effectiveTheme } from '../state/app-config';
import { configStore } from '../state/config-store';

export function Brand() {
  return <Logo name="vantrel-logo" className="brand" alt="Vantrel 4D" width={121} height={26} />;
}

interface LogoProps extends Pick<ComponentProps<'img'>, 'className' | 'width' | 'height'> {
  /**
   * Each name needs two image files, a plain one and a dark one.
   */
  name: 'vantrel-logo' | 'vantrel-lockup' | 'nemarin-labs';
  alt: string;
}

/** One of the house's logos, in the form that suits the theme. */
export function Logo({ name, alt, ...image }: LogoProps) {
  const theme = configStore.useValue(({ config }) => effectiveTheme(config));
  return <img src={`./${name}${theme === 'dark' ? '-dark' : ''}.png`} alt={alt} {...image} />;
}
