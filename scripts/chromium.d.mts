export function findChromium(): string | null;
export function browserOptions(): { executablePath?: string };
export function installChromium(): void;
