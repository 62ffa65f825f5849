// Installs a browser for the tests where there is none: as root the system's package, else Playwright's own.
import { execSync } from 'node:child_process';
import { findBrowser } from './find-browser.js';

const run = (command) => execSync(command, { stdio: 'inherit' });

if (!findBrowser()) {
  if (process.getuid?.() === 0) run('apt-get update -qq && apt-get install -y -qq chromium-headless-shell');
  else run('npx playwright-core install --only-shell chromium');
}
