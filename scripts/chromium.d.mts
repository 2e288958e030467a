/*
 * Types the exports of chromium.mjs for TypeScript callers; findChromium gives null when it finds
 * none.
 */
import type { LaunchOptions } from 'playwright-core';

export function findChromium(): string | null;
export function browserOptions(...switches: string[]): LaunchOptions;
export function quickBrowserOptions(...switches: string[]): LaunchOptions;
export function installChromium(): void;
export function installQuickBrowser(): void;
