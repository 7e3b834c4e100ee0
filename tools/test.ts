// Runs the tests, for `npm test`. One that fails gets a second try. Where a test process dies, nothing is
// left that could try again: its file runs once more, by itself.

import { parseCLI, startVitest } from 'vitest/node';

const { filter, options } = parseCLI(['vitest', 'run', ...process.argv.slice(2)]);
let run = await startVitest('test', filter, options);

const files = run.state.getTestModules();
const lost = files.filter((file) => file.state() === 'pending');
const areOthersWell = files.every((file) => file.state() !== 'failed');
if (areOthersWell && lost.length > 0 && lost.length === run.state.getUnhandledErrors().length) {
  const names = lost.map(({ moduleId }) => moduleId);
  console.error(`A test process died. Once more: ${names.join(', ')}`);
  process.exitCode = 0;
  run = await startVitest('test', names, options);
}
await run.exit(); // also where a test has left something that would keep us here
