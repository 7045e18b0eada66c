/** What stands in for the device in tests, by the ending of its files. */
const standIns = {
  memory: [
    'app/appState',
    'app/application',
    'app/keepAwake',
    'app/uncaughtErrors',
    'calls/callPermissions',
    'calls/callService',
    'calls/mediaRoom',
    'calls/pictureInPicture',
    'calls/ringtone',
    'modules/dynamicFeatures',
    'faceCapture/challenge',
    'fonts/loadFont',
    'links/launchIntents',
    'links/links',
    'links/phoneApps',
    'links/signInPage',
    'location/position',
    'media/fileHandOver',
    'media/imageLibrary',
    'media/pngPicture',
    'media/player',
    'media/reducePicture',
    'network/byteUpload',
    'network/connection',
    'network/fileUpload',
    'network/localServer',
    'network/network',
    'network/textDownload',
    'network/webSocket',
    'notifications/push',
    'security/fileHash',
    'security/iamKey',
    'sound/sounds',
    'sound/voiceRecorder',
    'storage/files',
    'storage/keyValue',
    'touch/clipboard',
    'touch/vibration',
  ],
  // These parts of the browser's also run in Node.
  web: [
    'calls/VideoView',
    'calls/audioSession',
    'media/VideoFrame',
    'notifications/notifications',
    'security/aes',
    'security/digest',
    'security/googleAccount',
    'security/random',
    'security/secrets',
  ],
};

for (const [ending, modules] of Object.entries(standIns)) {
  for (const name of modules) {
    const path = `@/platform/${name}`;
    jest.doMock(path, () => jest.requireActual(`${path}.${ending}`));
  }
}

// As in production, unless a test says otherwise.
process.env.EXPO_PUBLIC_TAILORING_API ??= 'off';
