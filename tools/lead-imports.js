// Leads every `import()` of the built app through `loadScript`, which can try again where the browser can't. The files
// have their names already, under which browsers may hold those of an older release: `loadScript` must keep its name.
import { readFileSync, readdirSync, writeFileSync } from 'node:fs';

let count = 0;
for (const file of readdirSync('dist').filter((name) => name.endsWith('.js'))) {
  const code = readFileSync(`dist/${file}`, 'utf8');
  const led = code.replace(/\bimport\(([`"']\.\/[\w-]+\.js[`"'])\)/g, 'loadScript($1,()=>import($1))');
  if (led === code) continue;
  writeFileSync(`dist/${file}`, led);
  count++;
}
if (!count) {
  console.error('No import() found in the built app: has the build changed how it writes them?');
  process.exit(1);
}
