const shared = {
  preset: 'jest-expo',
  moduleNameMapper: {
    // Tests run the store on a real database file, as the phone does.
    '^@/platform/sqlite$': '<rootDir>/tests/support/sqlite.ts',
    '^@/(.*)$': '<rootDir>/src/$1',
  },
};

module.exports = {
  projects: [
    { ...shared, displayName: 'app', roots: ['<rootDir>/src', '<rootDir>/tests/unit'] },
    {
      ...shared,
      displayName: 'service',
      roots: ['<rootDir>/service'],
      testEnvironment: 'node',
    },
  ],
};
