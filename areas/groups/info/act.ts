import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { reasonOf } from '@/server/requestErrors';
import { isActiveMember, type OpenGroup } from '../openGroup';
import { loadGroupInfo } from './loadGroupInfo';

interface Action {
  /** Names the action for the button that shows its progress. */
  key: string;
  /** Of the alert when it fails. */
  title: string;
  /** What the alert says if the error has no words. */
  failure: string;
}

/**
 * Runs one action at a time, and loads the group again. Further presses do nothing meanwhile. Returns
 * whether it succeeded.
 */
export async function act(
  group: OpenGroup,
  { key, title, failure }: Action,
  task: () => Promise<unknown>,
): Promise<boolean> {
  const { store } = group;
  if (store.getState().groupAction) return false;
  store.setState({ groupAction: key });
  try {
    await task();
    // Who has just left may not ask any more.
    if (isActiveMember(store.getState())) await loadGroupInfo(group);
    return true;
  } catch (error) {
    brovikAlertAlert(title, reasonOf(error) || failure);
    return false;
  } finally {
    store.setState({ groupAction: '' });
  }
}

/** Asks before the action, unless another one is under way. */
export function confirm(
  { store }: OpenGroup,
  title: string,
  message: string,
  button: { text: string; style?: string; onPress: () => void },
): void {
  if (store.getState().groupAction) return;
  brovikAlertAlert(title, message, [{ text: 'Cancel', style: 'cancel' }, button]);
}
