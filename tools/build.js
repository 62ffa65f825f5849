// Builds the app with its small scripts merged: on a phone network each of them would cost a round trip.
process.env['NG_BUILD_OPTIMIZE_CHUNKS'] = '1';
process.argv.splice(2, 0, 'build');

// On a busy machine, the step that merges them warns of its own slowness.
const { warn } = console;
console.warn = (...message) => String(message[0]).includes('PLUGIN_TIMINGS') || warn(...message);

await import('../node_modules/@angular/cli/bin/ng.js');
