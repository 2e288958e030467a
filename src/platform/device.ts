/** What the native Android shell puts on the page; absent everywhere else. */
interface NativeShell {
  isNativePlatform?: () => boolean;
}

/** Whether the page runs inside the Android shell. */
export function isNativeShell(): boolean {
  return (globalThis as { Capacitor?: NativeShell }).Capacitor?.isNativePlatform?.() === true;
}

/** The Android shell, or a browser on a phone or a tablet. */
export function isMobileDevice(): boolean {
  const { userAgent, platform, maxTouchPoints } = navigator;
  const isTabletAsDesktop = platform === 'MacIntel' && maxTouchPoints > 1;
  return isNativeShell() || isTabletAsDesktop || /Android|iPhone|iPad|iPod|Mobile/i.test(userAgent);
}
