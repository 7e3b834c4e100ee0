// Where package.json starts. Every Node can read this, so one that is too old for the rest is told so.

if (parseInt(process.versions.node, 10) >= 18) {
  import('./run.mjs');
} else {
  console.error(`Orvane needs Node 18 or newer: this is ${process.versions.node}. See nodejs.org.`);
  process.exitCode = 1;
}
