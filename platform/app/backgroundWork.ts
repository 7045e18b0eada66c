import { type TurboModule, TurboModuleRegistry } from 'react-native';

/** The app's own Android module. A build may lack it. */
interface BackgroundWork extends TurboModule {
  begin(): Promise<unknown>;
  end(): Promise<unknown>;
}

const work = TurboModuleRegistry.get<BackgroundWork>('OrvantaBackgroundWork');

/** Without a screen, Android may end or freeze the app at any moment, but not until this task is over. */
export async function outliveScreen(task: () => Promise<void>): Promise<void> {
  const end = await work?.begin().then(
    () => () => work.end(),
    (error) => console.warn('[Background] Android may interrupt this task:', error),
  );
  try {
    await task();
  } finally {
    await end?.();
  }
}
