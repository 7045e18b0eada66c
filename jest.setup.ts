jest.mock('@/platform/app/application', () =>
  jest.requireActual('@/platform/app/application.memory'),
);
jest.mock('@/platform/app/appState', () => jest.requireActual('@/platform/app/appState.memory'));
jest.mock('@/platform/calls/callService', () =>
  jest.requireActual('@/platform/calls/callService.memory'),
);
jest.mock('@/platform/notifications/chatTask', () =>
  jest.requireActual('@/platform/notifications/chatTask.web'),
);
jest.mock('@/platform/touch/clipboard', () =>
  jest.requireActual('@/platform/touch/clipboard.memory'),
);
jest.mock('@/platform/network/connection', () =>
  jest.requireActual('@/platform/network/connection.memory'),
);
jest.mock('@/platform/features/dynamicFeatures', () =>
  jest.requireActual('@/platform/features/dynamicFeatures.memory'),
);
jest.mock('@/platform/storage/files', () => jest.requireActual('@/platform/storage/files.memory'));
jest.mock('@/platform/network/fileUpload', () =>
  jest.requireActual('@/platform/network/fileUpload.web'),
);
jest.mock('@/platform/security/iamKey', () =>
  jest.requireActual('@/platform/security/iamKey.memory'),
);
jest.mock('@/platform/app/keepAwake', () => jest.requireActual('@/platform/app/keepAwake.memory'));
jest.mock('@/platform/storage/keyValue', () =>
  jest.requireActual('@/platform/storage/keyValue.memory'),
);
jest.mock('@/platform/links/launchIntents', () =>
  jest.requireActual('@/platform/links/launchIntents.memory'),
);
jest.mock('@/platform/links/links', () => jest.requireActual('@/platform/links/links.memory'));
jest.mock('@/platform/network/localServices', () =>
  jest.requireActual('@/platform/network/localServices.memory'),
);
jest.mock('@/platform/network/network', () =>
  jest.requireActual('@/platform/network/network.memory'),
);
jest.mock('@/platform/notifications/notifications', () =>
  jest.requireActual('@/platform/notifications/notifications.web'),
);
jest.mock('@/platform/links/phoneApps', () =>
  jest.requireActual('@/platform/links/phoneApps.memory'),
);
jest.mock('@/platform/notifications/push', () =>
  jest.requireActual('@/platform/notifications/push.memory'),
);
jest.mock('@/platform/security/random', () => jest.requireActual('@/platform/security/random.web'));
jest.mock('@/platform/calls/ringtone', () =>
  jest.requireActual('@/platform/calls/ringtone.memory'),
);
jest.mock('@/platform/security/secrets', () =>
  jest.requireActual('@/platform/security/secrets.web'),
);
jest.mock('@/platform/sound/sounds', () => jest.requireActual('@/platform/sound/sounds.memory'));
jest.mock('@/platform/app/uncaughtErrors', () =>
  jest.requireActual('@/platform/app/uncaughtErrors.memory'),
);
jest.mock('@/platform/network/webSocket', () =>
  jest.requireActual('@/platform/network/webSocket.memory'),
);
