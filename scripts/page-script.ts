import { build, type Rolldown } from 'vite';

/** A module as a script for a page, which then has its exports under a name. */
export async function pageScript(entry: string, name = 'bench'): Promise<string> {
  const lib = { entry, name, formats: ['iife' as const] };
  const [{ output }] = (await build({
    configFile: false,
    // A script in a page has neither.
    define: { 'import.meta': '{}', 'process.env.NODE_ENV': '"production"' },
    logLevel: 'warn',
    build: { lib, write: false },
  })) as Rolldown.RolldownOutput[];
  return output[0].code;
}
