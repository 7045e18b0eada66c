const preset = require('jest-expo/android/jest-preset');

const shared = {
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/$1' },
  modulePathIgnorePatterns: ['<rootDir>/dist/', '<rootDir>/android/'],
  testRunner: '<rootDir>/jest.runner.js',
};

const plainNode = {
  ...shared,
  testEnvironment: 'node',
  transform: { '\\.[jt]sx?$': 'babel-jest' },
  // These have no build for plain Node, so Babel has to transform them.
  transformIgnorePatterns: ['/node_modules/(?!expo/virtual/|@noble/)'],
  setupFiles: ['<rootDir>/jest.setup.ts'],
};

/** @type {import('jest').Config} */
module.exports = {
  // Many have a server beside them, which makes them slow if the machine has few cores.
  testTimeout: 60_000,
  projects: [
    {
      ...plainNode,
      displayName: 'logic',
      testMatch: ['<rootDir>/**/*.test.ts'],
      testPathIgnorePatterns: ['/node_modules/', '\\.server\\.test\\.ts$'],
    },
    {
      ...plainNode,
      displayName: 'server',
      testMatch: ['<rootDir>/**/*.server.test.ts'],
      globalSetup: '<rootDir>/backend/testing/prepare.ts',
      globalTeardown: '<rootDir>/backend/testing/cleanUp.ts',
      testEnvironment: '<rootDir>/backend/testing/environment.ts',
    },
    {
      ...shared,
      displayName: 'ui',
      testMatch: ['<rootDir>/**/*.test.tsx'],
      preset: 'jest-expo/android',
      transformIgnorePatterns: preset.transformIgnorePatterns.map((pattern) =>
        pattern.replace('(?!(', '(?!(@noble|'),
      ),
      setupFiles: ['<rootDir>/jest.setup.ts', '<rootDir>/jest.setup.ui.ts'],
    },
  ],
};
