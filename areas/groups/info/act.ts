import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { isActiveMember, type OpenGroup } from '../openGroup';
import { loadGroupInfo } from './loadGroupInfo';

interface Action {
  /** The member, invitation or request that it is about, or another name for its button. */
  key: string;
  /** Of the alert when it fails. */
  title: string;
  /** What the alert says if the error has no words. */
  failure: string;
}

/** Does something with the group, and loads it again. Returns whether it succeeded. */
export const act = (
  group: OpenGroup,
  { key, title, failure }: Action,
  task: () => Promise<unknown>,
): Promise<boolean> =>
  group.tasks.run({ key, alertTitle: title, failure }, async () => {
    await task();
    // Who has just left may not ask any more.
    if (isActiveMember(group.store.getState())) await loadGroupInfo(group);
  });

/** Asks before the action. */
export const confirm = (
  title: string,
  message: string,
  button: { text: string; style?: string; onPress: () => void },
): void => brovikAlertAlert(title, message, [{ text: 'Cancel', style: 'cancel' }, button]);
