// Fails when something names an icon that `src/app/icons.ts` doesn't know: it would leave a gap on the screen. A name
// that is put together from parts fails, too: nobody could look it up.
import { readFileSync, readdirSync } from 'node:fs';

const named = /["'`](zuv-[^"'`]*)["'`]|<ion-icon[^>]*?\sname="([^"]*)"/g;
const namesIn = (file) => [...readFileSync(file, 'utf8').matchAll(named)].map(([, own, other]) => own ?? other);

const icons = 'src/app/icons.ts';
const known = new Set(namesIn(icons));
const files = readdirSync('src', { recursive: true }).map((file) => `src/${file}`);
const unknown = files
  .filter((file) => /\.(ts|html)$/.test(file) && file !== icons)
  .flatMap((file) => namesIn(file).map((name) => ({ file, name })))
  .filter(({ name }) => !known.has(name));

for (const { file, name } of unknown) console.error(`${file}: no icon is called "${name}"; add it to ${icons}`);
if (unknown.length) process.exit(1);
