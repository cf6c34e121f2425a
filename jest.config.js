const { mkdtempSync, rmSync } = require('node:fs');
const { tmpdir } = require('node:os');
const { join } = require('node:path');

// Each test file leaves its databases behind. All of them lie in one folder, which is deleted at
// the end of the run.
const folder = mkdtempSync(join(tmpdir(), 'wrenfold-tests-'));
process.env.TMPDIR = folder;
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));

// Jest's workers get this script through their environment, so that it runs before any test.
const leaveAtOnce = JSON.stringify(require.resolve('./tests/support/leave-at-once.js'));
process.env.NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --require ${leaveAtOnce}`;

// Tests reach the service's server through `light-my-request`, without a network. `package.json`
// keeps it at an older version, since newer ones need Node.js 22.
const shared = {
  preset: 'jest-expo',
  setupFilesAfterEnv: [
    '<rootDir>/tests/support/timers-let-go.ts',
    '<rootDir>/tests/support/patient-waits.ts',
  ],
  moduleNameMapper: {
    // Tests run on a real database file and real files, as the phone does.
    '^@/platform/(announce|sqlite|files|secure-store|random|network|notifications|picture|read-file|upload)$':
      '<rootDir>/tests/support/$1.ts',
    '^@/(.*)$': '<rootDir>/src/$1',
    // Nothing moves in a test: an animation is at its end at once.
    '^react-native-worklets$': 'react-native-worklets/lib/module/mock.js',
    '^react-native-reanimated$': '<rootDir>/tests/support/reanimated.js',
    // The test tools of expo-router use this one instead.
    '^react-native-reanimated/mock$': '<rootDir>/tests/support/reanimated-mock.js',
  },
};

module.exports = {
  // The app prints a warning for each lost connection, and many tests are about these.
  // --silent=false shows the warnings.
  silent: true,
  // Tests may be slow on a machine that also builds the app and draws pages.
  testTimeout: 120_000,
  projects: [
    { ...shared, displayName: 'app', roots: ['<rootDir>/src'] },
    {
      // The service is tested as it runs: without a phone around it, and with Node's own `fetch`.
      moduleNameMapper: shared.moduleNameMapper,
      displayName: 'service',
      roots: ['<rootDir>/service', '<rootDir>/scripts'],
      // Without this, Jest would also take `scripts/test.ts` for a test.
      testMatch: ['**/*.test.ts'],
      testEnvironment: 'node',
    },
    {
      ...shared,
      // Draws whole pages as Android does. The preset of `shared` draws them as iOS does.
      preset: 'jest-expo/android',
      displayName: 'phone',
      roots: ['<rootDir>/tests/phone'],
      setupFiles: ['<rootDir>/tests/phone/quick-clock.ts'],
    },
  ],
};
