// Fails when the script that the app loads before its first screen has outgrown its budget. What a page
// needs beyond that belongs to the page's own chunk.
import { readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';

const BUDGET = 200_000;

const files = new Set(readFileSync('dist/index.html', 'utf8').match(/[\w-]+\.js/g));
let size = 0;
for (const file of files) {
  const code = readFileSync(`dist/${file}`);
  size += brotliCompressSync(code).length;
  for (const [, imported] of code.toString().matchAll(/(?:from|import)\s*"\.\/([\w-]+\.js)"/g)) files.add(imported);
}

const sizes = `${Math.round(size / 1000)} kB of compressed script before the first screen, of ${BUDGET / 1000} kB`;
if (size > BUDGET) {
  console.error(`Over budget: ${sizes}`);
  process.exit(1);
}
console.log(sizes);
