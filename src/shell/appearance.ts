import { useLayoutEffect } from 'react';
import { type AppConfig, effectiveTheme } from '../state/app-config';
import { configStore } from '../state/config-store';
import { houseFont } from '../ui/fonts';

/** Gives the document the look that the configuration asks for. */
export function applyAppearance(config: AppConfig): void {
  const { dataset, style } = document.documentElement;
  const theme = effectiveTheme(config);
  const font = houseFont(config.font);
  dataset.mode = config.mode;
  dataset.theme = theme;
  dataset.density = config.density;
  style.setProperty('--font', font.stack);
  style.setProperty('--font-features', font.features);
  style.setProperty('--font-size', `${config.fontSize}px`);
  style.colorScheme = theme;
}

/** Keeps the look in step with the configuration and tells which theme is in force. */
export function useAppearance(): 'light' | 'dark' {
  const config = configStore.useValue((state) => state.config);
  useLayoutEffect(() => applyAppearance(config), [config]);
  return effectiveTheme(config);
}
