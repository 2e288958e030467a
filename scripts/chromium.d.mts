export function findChromium(): string | null;
export function browserOptions(...switches: string[]): { executablePath?: string; args: string[] };
export function installChromium(): void;
