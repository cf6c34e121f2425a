const { mkdtempSync, rmSync } = require('node:fs');
const { tmpdir } = require('node:os');
const { join } = require('node:path');

// Each test file leaves its databases behind: all of them lie in one folder, which goes with the run.
const folder = mkdtempSync(join(tmpdir(), 'wrenfold-tests-'));
process.env.TMPDIR = folder;
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));

// Only the environment reaches the workers before a test does.
const leaveAtOnce = JSON.stringify(require.resolve('./tests/support/leave-at-once.js'));
process.env.NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --require ${leaveAtOnce}`;

// Tests reach the service's server through `light-my-request`, without a network. `package.json`
// holds it back, since newer versions need Node.js 22.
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
  },
};

module.exports = {
  // The app warns of each lost connection, and many tests are about those: --silent=false shows it.
  silent: true,
  // A machine that also builds and draws is slow at times.
  testTimeout: 120_000,
  projects: [
    { ...shared, displayName: 'app', roots: ['<rootDir>/src'] },
    {
      // No phone around the service: it is tested as it runs, with Node's own fetch.
      moduleNameMapper: shared.moduleNameMapper,
      displayName: 'service',
      roots: ['<rootDir>/service', '<rootDir>/scripts'],
      // Without this, the script that runs all tests would be one.
      testMatch: ['**/*.test.ts'],
      testEnvironment: 'node',
    },
    {
      ...shared,
      // Whole pages as Android draws them: without it, iOS is assumed.
      preset: 'jest-expo/android',
      displayName: 'phone',
      roots: ['<rootDir>/tests/phone'],
      setupFiles: [
        'react-native-gesture-handler/jestSetup',
        '<rootDir>/tests/phone/quick-clock.ts',
      ],
    },
  ],
};
