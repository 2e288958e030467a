export function browserOptions(): { executablePath?: string };
export function installChromium(): void;
