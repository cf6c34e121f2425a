// Runs in Jest's workers, and ends each of them right after its last test. Otherwise a worker would
// first take apart all that it holds, for so long that Jest reports a leak.
if (process.send) process.once('beforeExit', () => process.exit());
