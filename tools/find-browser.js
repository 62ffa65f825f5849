import { execSync } from 'node:child_process';

/** The headless shell first: a whole Chromium draws its own window too, at twice the work. */
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];

/** The browser of the tests: what the setting CHROMIUM names, or else one on the PATH. */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  try {
    return execSync(names.map((name) => `command -v ${name}`).join(' || '), { encoding: 'utf8' }).trim();
  } catch {
    return undefined;
  }
}
