// Finds a Chromium for the browser tests, or installs one: as root the system's package, else Playwright's own.
import { execSync } from 'node:child_process';

const run = (command) => execSync(command, { stdio: 'inherit' });
const found = () => {
  try {
    return execSync('command -v chromium || command -v chromium-browser || command -v google-chrome').length > 0;
  } catch {
    return false;
  }
};

if (!process.env.CHROMIUM && !found()) {
  if (process.getuid?.() === 0) run('apt-get update -qq && apt-get install -y -qq chromium');
  else run('npx playwright-core install chromium');
}
