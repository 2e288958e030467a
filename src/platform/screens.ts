/** A monitor, with the part of it that windows can take. */
export interface Monitor {
  label: string;
  availLeft: number;
  availTop: number;
  availWidth: number;
  availHeight: number;
  isPrimary: boolean;
}

/** What browsers offer for placing windows on several monitors; some have none of it. */
interface WindowPlacement {
  getScreenDetails?: () => Promise<{ screens: readonly Monitor[] }>;
}

/** The monitors; null when the browser does not tell. It may ask the user, and then also places windows on all of them. */
export async function listScreens(): Promise<readonly Monitor[] | null> {
  try {
    const details = await (window as WindowPlacement).getScreenDetails?.();
    return details?.screens ?? null;
  } catch {
    return null;
  }
}

/** Whether windows can stand on another monitor than this one, as far as the browser tells. */
export function hasSeveralScreens(): boolean {
  return (screen as { isExtended?: boolean }).isExtended === true;
}
