/** The script could be had and yet does not run: only a reload helps. */
export class StuckScript extends Error {}

/** Firefox never asks again for a script that failed once, nor for what imports it. */
const remembersFailures = () => CSS.supports('-moz-appearance', 'none');
const loaded = new Set<string>();

/**
 * The build leads every `import()` through this. Where a failure is for good, the browser first gets the script and
 * all that this one imports into its cache. Trying again under another address would make second copies of services.
 */
async function loadScript<T>(file: string, run: () => Promise<T>): Promise<T> {
  if (!remembersFailures()) return run();
  const files = new Set<string>();
  await fetchAll(file, files);
  try {
    const script = await run();
    for (const each of files) loaded.add(each);
    return script;
  } catch (cause) {
    throw new StuckScript(`${file} does not run`, { cause });
  }
}

async function fetchAll(file: string, files: Set<string>): Promise<void> {
  if (loaded.has(file) || files.has(file)) return;
  files.add(file);
  const code = await fetch(file)
    .then((answer) => (answer.ok ? answer.text() : Promise.reject(answer.status)))
    .catch((cause) => {
      throw new TypeError(`importing ${file} failed`, { cause }); // as browsers say it
    });
  const imports = code.matchAll(/(?:from|import)\s*["'`](\.\/chunk-[\w-]+\.js)["'`]/g);
  await Promise.all([...imports].map(([, name]) => fetchAll(name, files)));
}

Object.assign(globalThis, { loadScript });
