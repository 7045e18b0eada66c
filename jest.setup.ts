jest.mock('@/platform/application', () => jest.requireActual('@/platform/application.memory'));
jest.mock('@/platform/appState', () => jest.requireActual('@/platform/appState.memory'));
jest.mock('@/platform/callService', () => jest.requireActual('@/platform/callService.memory'));
jest.mock('@/platform/chatTask', () => jest.requireActual('@/platform/chatTask.web'));
jest.mock('@/platform/clipboard', () => jest.requireActual('@/platform/clipboard.memory'));
jest.mock('@/platform/connection', () => jest.requireActual('@/platform/connection.memory'));
jest.mock('@/platform/dynamicFeatures', () =>
  jest.requireActual('@/platform/dynamicFeatures.memory'),
);
jest.mock('@/platform/files', () => jest.requireActual('@/platform/files.memory'));
jest.mock('@/platform/fileUpload', () => jest.requireActual('@/platform/fileUpload.web'));
jest.mock('@/platform/iamKey', () => jest.requireActual('@/platform/iamKey.memory'));
jest.mock('@/platform/keepAwake', () => jest.requireActual('@/platform/keepAwake.memory'));
jest.mock('@/platform/keyValue', () => jest.requireActual('@/platform/keyValue.memory'));
jest.mock('@/platform/launchIntents', () => jest.requireActual('@/platform/launchIntents.memory'));
jest.mock('@/platform/links', () => jest.requireActual('@/platform/links.memory'));
jest.mock('@/platform/localServices', () => jest.requireActual('@/platform/localServices.memory'));
jest.mock('@/platform/network', () => jest.requireActual('@/platform/network.memory'));
jest.mock('@/platform/notifications', () => jest.requireActual('@/platform/notifications.web'));
jest.mock('@/platform/phoneApps', () => jest.requireActual('@/platform/phoneApps.memory'));
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.memory'));
jest.mock('@/platform/random', () => jest.requireActual('@/platform/random.web'));
jest.mock('@/platform/ringtone', () => jest.requireActual('@/platform/ringtone.memory'));
jest.mock('@/platform/secrets', () => jest.requireActual('@/platform/secrets.web'));
jest.mock('@/platform/sounds', () => jest.requireActual('@/platform/sounds.memory'));
jest.mock('@/platform/uncaughtErrors', () =>
  jest.requireActual('@/platform/uncaughtErrors.memory'),
);
jest.mock('@/platform/webSocket', () => jest.requireActual('@/platform/webSocket.memory'));
