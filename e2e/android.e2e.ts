/*
 * Runs the exported script of the Android app in a Node context whose native modules are fakes,
 * and checks that it starts and that it deals with a notification's answer. The fakes record what
 * the app draws, reports and schedules, and keep the listeners it registers. Each test loads the
 * script into a phone of its own, plays Android's part by calling the app or its listeners, and
 * then polls the records.
 */
import assert from 'node:assert/strict';
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { createContext, runInContext } from 'node:vm';

const scripts = join(process.env.ORVANTA_ANDROID_DIRECTORY ?? 'dist/android', '_expo/static/js');

type Fields = Record<string, unknown>;

/** Native modules that this build doesn't have. */
const missing =
  /^(Orvanta|ExpoGo|ExpoUpdates|EXDevLauncher|NativePerformance|Native(Unimodule|Modules)Proxy)/;

/** Accepts every call, but never answers. */
function later(): unknown {
  // Callers may await the result or treat it as a subscription, so it is a promise that also has
  // `remove`.
  return Object.assign(new Promise(() => {}), { remove() {} });
}

/** A native module with these fields. All others answer never. */
const moduleWith = (fields: Fields = {}): unknown =>
  new Proxy(fields, {
    // `then` must stay undefined unless it is among the fields. Otherwise an `await` of the module
    // would take it for a promise, call `later` and hang. Symbols are looked up as text, which
    // normally finds nothing either.
    get: (_, name) =>
      name in fields || typeof name === 'symbol' || name === 'then' ? fields[String(name)] : later,
  });

/**
 * Names that match `missing` give undefined, as an absent module would. An unknown name still gets
 * a module, just one without fields.
 */
const findModule = (known: Record<string, Fields>) => (name: unknown) =>
  typeof name !== 'string' || missing.test(name) ? undefined : moduleWith(known[name]);

const constants = (values: Fields) => ({ getConstants: () => values });
const window = { width: 360, height: 760, scale: 3, fontScale: 1 };
const clearOfBars = {
  insets: { top: 24, right: 0, bottom: 24, left: 0 },
  frame: { x: 0, y: 0, ...window },
};

/** The storage after a fresh installation. */
const emptyDatabase = {
  defaultDatabaseDirectory: '/data',
  // Opening and preparing must resolve, because calls left to `later` would keep the app waiting
  // for its storage.
  ensureDatabasePathExistsAsync: async () => {},
  NativeDatabase: class {
    initAsync = async () => {};
    execAsync = async () => {};
    prepareAsync = async () => {};
  },
  NativeStatement: class {
    /**
     * Whatever the query, the first row is the same: `user_version` is 1 and `value` is null. The
     * order must match `getColumnNamesAsync`.
     */
    runAsync = async () => ({ firstRowValues: [1, null] });
    getColumnNamesAsync = async () => ['user_version', 'value'];
    finalizeAsync = async () => {};
  },
};

class EmptyFolder {
  exists = false;
  validatePath() {}
}

const crypto = {
  // The algorithm is ignored; the result is always SHA-256. Copying the digest into a new array
  // gives a buffer of exactly its 32 bytes, where a Node Buffer may be a slice of a larger one.
  digestAsync: async (_algorithm: string, data: Uint8Array) =>
    new Uint8Array(createHash('sha256').update(data).digest()).buffer,
};

class Emitter {
  addListener = () => ({ remove() {} });
}

interface Notice {
  title: string;
  body: string;
  categoryIdentifier?: string;
  sound: unknown;
}

type Dispatch = (view: unknown, event: string, payload: object) => void;

/** The globals of the Android app's script, without those of Node or browsers. */
function createPhone() {
  const texts: string[] = [];
  const errors: unknown[] = [];
  const notices: Notice[] = [];
  const answers: ((response: object) => void)[] = [];
  const tasks: ((event: object) => void)[] = [];
  // Does nothing until the app registers its event handler. `createNode` reads the variable only
  // when its timer runs, so it gets the handler of that moment.
  let dispatch: Dispatch = () => {};

  const reactNative = findModule({
    AppState: constants({ initialAppState: 'active' }),
    DeviceInfo: constants({
      Dimensions: { windowPhysicalPixels: window, screenPhysicalPixels: window },
    }),
    NativeMicrotasksCxx: { queueMicrotask },
    NativeRNFBTurboApp: constants({ NATIVE_FIREBASE_APPS: [], FIREBASE_RAW_JSON: '{}' }),
    PlatformConstants: constants({ reactNativeVersion: {} }),
  });
  const expo = findModule({
    ExponentConstants: { executionEnvironment: 'bare', manifest: '{"scheme":"orvantastaging"}' },
    ExpoApplication: { applicationId: 'app.orvanta.staging' },
    ExpoCrypto: crypto,
    FileSystem: { cacheDirectory: 'file:///cache', FileSystemDirectory: EmptyFolder },
    ExpoNotificationScheduler: {
      scheduleNotificationAsync: async (_id: string, notice: Notice) => void notices.push(notice),
    },
    ExpoNotificationsEmitter: {
      // Keeps the listener, so that a test can deliver an answer as Android would.
      addListener: (_event: string, listener: (response: object) => void) => answers.push(listener),
      getLastNotificationResponse: () => null,
    },
    ExpoSQLite: emptyDatabase,
    ExpoTaskManager: {
      __expo_module_name__: 'ExpoTaskManager',
      addListener: (_event: string, listener: (event: object) => void) => tasks.push(listener),
    },
  });

  const phone = createContext({
    RN$Bridgeless: true,
    RN$registerCallableModule() {},
    // Fatal errors are collected instead of thrown, so a test only notices them by checking
    // `errors`. Others are dropped.
    RN$handleException(error: unknown, isFatal: boolean) {
      if (isFatal) errors.push(error);
      return true;
    },
    HermesInternal: { hasPromise: () => true },
    nativeLoggingHook() {},
    nativePerformanceNow: () => performance.now(),
    __turboModuleProxy: reactNative,
    nativeModuleProxy: new Proxy({}, { get: (_, name) => reactNative(name) }),
    __workletsModuleProxy: moduleWith(),
    __reanimatedModuleProxy: moduleWith(),
    expo: {
      modules: new Proxy({}, { get: (_, name) => expo(name) }),
      getViewConfig: () => ({}),
      EventEmitter: Emitter,
      NativeModule: Emitter,
      SharedObject: Emitter,
      SharedRef: Emitter,
    },
    nativeFabricUIManager: moduleWith({
      registerEventHandler: (handler: Dispatch) => void (dispatch = handler),
      // Stands in for drawing: each piece of text is recorded as a whole string. The safe area
      // provider shows its children only once it knows the insets, so without this event no screen
      // would appear. The timer sends it after the node has been returned.
      createNode(_tag: number, name: string, _root: number, props: Fields, view: unknown) {
        if (typeof props.text === 'string') texts.push(props.text);
        if (name === 'RNCSafeAreaProvider') {
          setTimeout(() => dispatch(view, 'topInsetsChange', clearOfBars));
        }
        return {};
      },
    }),
    // `unref`, or timers would keep the test running.
    setTimeout: (run: () => void, pause?: number) => setTimeout(run, pause).unref(),
    setInterval: (run: () => void, pause?: number) => setInterval(run, pause).unref(),
    requestAnimationFrame: (draw: () => void) => setTimeout(draw, 16).unref(),
    cancelAnimationFrame: clearTimeout,
    clearTimeout,
    clearInterval,
    btoa,
    atob,
    TextEncoder,
  });
  // Gives the script the name `global` for the context's own global object, not Node's.
  runInContext('globalThis.global = globalThis', phone);
  return { phone, texts, errors, notices, answers, tasks };
}

/** Runs the app's script, as Android does even without opening a screen. */
function startApp() {
  const folder = join(scripts, 'android');
  // Takes the first script in the folder. If there is none, the path is the folder itself and
  // reading it throws, so the test fails.
  const [script = ''] = readdirSync(folder).filter((name) => name.endsWith('.js'));
  const started = createPhone();
  runInContext(readFileSync(join(folder, script), 'utf8'), started.phone);
  // Loading doesn't throw for errors that went to the handler, so they are checked here, before a
  // test goes on.
  assert.deepEqual(started.errors, []);
  return started;
}

/**
 * Gives up after 100 pauses of 50 ms, about five seconds, without failing. Callers must assert the
 * result themselves. Its own timer isn't `unref`ed, so Node stays alive while the app's timers
 * run.
 */
async function until(isTrue: () => boolean): Promise<void> {
  for (let tries = 0; tries < 100 && !isTrue(); tries++) {
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
}

const firstWords = 'END USER LICENCE AGREEMENT';

test('the Android app starts on a new phone', async () => {
  const { phone, texts, errors } = startApp();
  runInContext("RN$AppRegistry.runApplication('main', { rootTag: 1, initialProps: {} }, 1)", phone);
  await until(() => texts.includes(firstWords));
  // Checked before the text, so that a crash is reported as itself and not as missing words.
  assert.deepEqual(errors, []);
  assert.ok(texts.includes(firstWords), texts.join('\n'));
});

// The same answer arrives in two ways: through the listeners of a running app, and as a task's
// data in one that has just been started. Both must end in the same silent notice. If no listener
// or task was registered, nothing is called and the missing notice fails the test.
test('an answer in a notification is dealt with while no screen is open', async () => {
  const content = { title: 'Ann', body: 'Hello', data: { type: 'chat_message' } };
  const notification = { request: { identifier: 'n', content, trigger: { channelId: 'c' } } };
  const answer = { notification, actionIdentifier: 'chat_reply', userText: 'Hi' };
  const running = startApp();
  for (const listener of running.answers) listener(answer);
  // What is away, Android starts for the task.
  const startedLater = startApp();
  const executionInfo = { eventId: '1', taskName: 'OrvantaQuickActions' };
  for (const run of startedLater.tasks) run({ data: answer, executionInfo });
  for (const { notices } of [running, startedLater]) {
    await until(() => notices.length > 0);
    // Without a notice, the default makes the fields undefined, so the comparison fails readably.
    // Only the plain values are compared: the strict check also compares prototypes, and objects
    // made inside the context have others.
    const [{ title, body, categoryIdentifier, sound } = {}] = notices;
    assert.deepEqual(
      [title, body, categoryIdentifier, sound],
      ['Ann', 'Could not confirm action. Open the chat to check.', 'chat', false],
    );
  }
});
