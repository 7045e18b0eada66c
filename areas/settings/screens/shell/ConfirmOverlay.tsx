/*
 * Draws the question that stands before deleting the account or resetting the phone. A section
 * sets `asked` in the page's store, and this picks the matching texts and action from a table. The
 * action runs only after the destructive button is pressed.
 */
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import BrovikAlert from '@/ui/alerts/BrovikAlert';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { handleDeleteAccount, handleDeviceReset, leavingTask } from '../../leaving';
import { useSettings } from './useSettings';

/**
 * The keys are the values that `asked` can have besides null. A further kind of question needs an
 * entry here, or the lookup below finds nothing to take apart.
 */
const questions = {
  delete: {
    title: 'Delete Account?',
    message:
      'This permanently deletes your Orvanta account, removes direct identifiers and private account data, and signs you out. Limited anonymized shared-history or financial records may be retained where required for integrity, fraud prevention, accounting, disputes, or legal obligations. This cannot be undone.',
    answer: 'Delete',
    act: handleDeleteAccount,
  },
  wipe: {
    title: 'Reset This Device?',
    message:
      'This signs out this phone and resets its display preferences. Messages, contacts, local backups, pending offline data, Cofra, Kelbo and cloud records are preserved. Sign in again to continue.',
    answer: 'Reset Device',
    act: handleDeviceReset,
  },
};

/** Asks before the account or the phone's settings are given up. */
export function ConfirmOverlay() {
  const page = useSettings();
  const { asked, affairs, section } = useStore(page.store);
  const { isBusy: isLeaving } = useTaskOf(page.tasks, leavingTask);
  if (!asked) return <DoublePressShield page={section} />;
  const { title, message, answer, act } = questions[asked];
  // Each affair ends in a line break, and the template adds one more. With A and B the text is
  // "This ends:", "• A", "• B", a blank line and then the message. Without affairs, the empty
  // string leaves the message alone.
  const ended = asked === 'delete' ? affairs.map((affair) => `• ${affair}\n`).join('') : '';
  return (
    <BrovikAlert
      visible
      type="warning"
      title={title}
      message={ended ? `This ends:\n${ended}\n${message}` : message}
      buttons={[
        { text: 'Cancel', style: 'cancel', onPress: () => page.store.setState({ asked: null }) },
        {
          text: isLeaving ? 'Resetting...' : answer,
          style: 'destructive',
          onPress: () => void act(page),
        },
      ]}
    />
  );
}
