import { failureText } from './failureText';

interface Page {
  store: {
    getState: () => { isBusy: boolean };
    setState: (change: { isBusy?: boolean; error?: string }) => void;
  };
}

/** Runs the action of a page's main button, and shows its errors on the page. */
export async function whileBusy(
  { store }: Page,
  fallback: string,
  run: () => Promise<void>,
): Promise<void> {
  if (store.getState().isBusy) return;
  store.setState({ isBusy: true, error: '' });
  try {
    await run();
  } catch (error) {
    store.setState({ error: failureText(error, fallback) });
  } finally {
    store.setState({ isBusy: false });
  }
}
