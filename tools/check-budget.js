// Fails when the script that the app loads before its first screen has outgrown its budget, or falls into many
// files again. What a page needs beyond that belongs to the page's own chunk.
import { readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';

const BUDGET = 200_000;
const MOST_FILES = 5;

const files = new Set(readFileSync('dist/index.html', 'utf8').match(/[\w-]+\.js(?=")/g));
let size = 0;
for (const file of files) {
  const code = readFileSync(`dist/${file}`);
  size += brotliCompressSync(code).length;
  for (const [, imported] of code.toString().matchAll(/(?:from|import)\s*"\.\/([\w-]+\.js)"/g)) files.add(imported);
}

const sizes = `${Math.round(size / 1000)} of ${BUDGET / 1000} kB compressed, ${files.size} of ${MOST_FILES} files`;
if (size > BUDGET || files.size > MOST_FILES) {
  console.error(`Too much script before the first screen: ${sizes}`);
  process.exit(1);
}
console.log(`Script before the first screen: ${sizes}`);
