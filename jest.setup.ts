jest.mock('@/platform/application', () => jest.requireActual('@/platform/application.memory'));
jest.mock('@/platform/appState', () => jest.requireActual('@/platform/appState.memory'));
jest.mock('@/platform/dynamicFeatures', () =>
  jest.requireActual('@/platform/dynamicFeatures.memory'),
);
jest.mock('@/platform/files', () => jest.requireActual('@/platform/files.memory'));
jest.mock('@/platform/iamKey', () => jest.requireActual('@/platform/iamKey.memory'));
jest.mock('@/platform/keyValue', () => jest.requireActual('@/platform/keyValue.memory'));
jest.mock('@/platform/localServices', () => jest.requireActual('@/platform/localServices.memory'));
jest.mock('@/platform/random', () => jest.requireActual('@/platform/random.web'));
jest.mock('@/platform/secrets', () => jest.requireActual('@/platform/secrets.web'));
jest.mock('@/platform/webSocket', () => jest.requireActual('@/platform/webSocket.memory'));
