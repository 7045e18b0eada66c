/*
 * Sets up the wizard for one registration and picks the page that fits its state: the start page
 * without a draft, the review panel for a draft that is read-only, and otherwise the editor. All
 * of this follows the saver's store, so opening, moving and submitting change the page without any
 * navigation here. Failures are shown outside the scrolling page, where a change of place doesn't
 * remount them.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Text } from '@/ui/Text';
import { useDesk } from '../../../workspace/screens/useDesk';
import { isReadOnly, openWizard, type Wizard } from '../../wizard';
import { RegistrationNotice, RegistrationPage } from '../RegistrationPage';
import { Editor } from './Editor';
import { ReviewPanel } from './ReviewPanel';
import { StartPage } from './StartPage';

interface RegistrationWizardProps {
  /** The registration to go on with. */
  draftId?: string;
  /**
   * Handed to the wizard, which is what decides when to close; nothing here calls it.
   */
  onClose: () => void;
}

/** Where people register their businesses, section by section. */
export function KelboRegistrationWizard({ draftId, onClose }: RegistrationWizardProps) {
  const { workspace, onNews } = useDesk();
  const { userId, registrationLeave } = workspace.kelbo;
  // The initialiser runs once per mount, so the wizard and its stores survive renders. It also
  // means that a later draftId or onClose doesn't reach it: another registration needs a new
  // mount.
  const [wizard] = useState(() =>
    openWizard({ owner: userId, leaveSlot: registrationLeave, draftId, onClose, onNews }),
  );
  // What open returns becomes the clean-up of the effect, so it may only be a function or nothing.
  useEffect(() => wizard.open(), [wizard]);
  const { draft, isSaving } = useStore(wizard.saver.store);
  // Going on from section 2 turns "d1 2 false" into "d1 3 false", and the page begins at the top.
  // Becoming read-only changes it too, while typing doesn't, so a save never throws people back to
  // the top.
  const place = draft ? `${draft.id} ${draft.current_section} ${isReadOnly(draft)}` : '';
  return (
    <>
      <Problem wizard={wizard} />
      <RegistrationPage place={place} isSaving={isSaving}>
        {!draft && <StartPage wizard={wizard} />}
        {draft &&
          (isReadOnly(draft) ? (
            <ReviewPanel wizard={wizard} draft={draft} />
          ) : (
            <Editor wizard={wizard} draft={draft} />
          ))}
      </RegistrationPage>
    </>
  );
}

/** Why something has failed. Nobody is kept here because their changes can't be saved. */
function Problem({ wizard }: { wizard: Wizard }) {
  // Leaving takes two presses: the first only asks, and the changes are given up on confirmation.
  const [isAsking, setAsking] = useState(false);
  const { problem, hasFailed } = useStore(wizard.saver.store);
  // The two are independent. A problem alone shows its text without the button, and a failed save
  // without a text shows the button alone.
  if (!problem && !hasFailed) return null;
  return (
    <RegistrationNotice>
      {problem !== '' && (
        <Text color="dangerText" accessibilityLiveRegion="polite">
          {problem}
        </Text>
      )}
      {hasFailed &&
        (isAsking ? (
          <Confirmation
            isDangerous
            sentence="Your latest changes to this registration will be lost."
            action="Leave without saving"
            onConfirm={wizard.leaveWithoutSaving}
            onCancel={() => setAsking(false)}
          />
        ) : (
          <Button
            compact
            kind="outlined"
            label="Leave without saving"
            onPress={() => setAsking(true)}
          />
        ))}
    </RegistrationNotice>
  );
}
