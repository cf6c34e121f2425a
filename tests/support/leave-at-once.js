// Runs in Jest's workers: taking apart all that they hold would take so long that Jest calls it a leak.
if (process.send) process.once('beforeExit', () => process.exit());
