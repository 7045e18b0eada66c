const { defineConfig, globalIgnores } = require('eslint/config');
const expo = require('eslint-config-expo/flat');

/** Each folder may import from those after it, and everyone may use lib/async. */
const layers = ['app', 'components', 'lib', 'store', 'config', 'platform'];

const layerZones = layers.slice(1).map((layer, index) => ({
  target: `./${layer}`,
  from: layers.slice(0, index + 1).map((upper) => `./${upper}`),
  except: ['./async'],
  message: `${layer}/ must not depend on what is built upon it.`,
}));

const backendZones = [
  {
    target: [...layers, 'feature-bundles'].map((folder) => `./${folder}`),
    from: './backend',
    message: 'The app talks to the services over the network only.',
  },
  {
    target: './backend',
    from: layers.map((layer) => `./${layer}`),
    message: 'The services know nothing of the app.',
  },
];

/** Expo packages that only draw or navigate. */
const visualExpoPackages = ['expo-router', 'expo-image', 'expo-status-bar', 'expo-linking'];

const devicePackages = [
  'expo-*',
  ...visualExpoPackages.map((name) => `!${name}`),
  '@livekit/*',
  'livekit-client',
  '@react-native-firebase/*',
];

module.exports = defineConfig([
  globalIgnores(['dist/', 'android/', '.expo/', 'expo-env.d.ts']),
  expo,
  {
    rules: {
      'import/no-restricted-paths': ['error', { zones: [...layerZones, ...backendZones] }],
    },
  },
  {
    files: ['{app,components,lib,store,config,feature-bundles}/**/*.{ts,tsx}'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [{ group: devicePackages, message: 'Only platform/ may use the device.' }],
        },
      ],
    },
  },
  {
    // Functions of the media library begin with "use" and have nothing to do with React.
    files: ['backend/**'],
    rules: { 'react-hooks/rules-of-hooks': 'off' },
  },
  {
    // These tests are where the app and its services meet.
    files: ['**/*.services.test.ts', 'backend/testing/**'],
    rules: { 'import/no-restricted-paths': 'off' },
  },
  {
    // Tests load modules anew, as another phone or another start has them.
    files: ['**/*.test.ts', 'backend/testing/**', 'bench/**'],
    rules: { '@typescript-eslint/no-require-imports': 'off' },
  },
]);
