/*
 * Lets the owner choose which personal details and which sections readers see of the approved
 * biography. A session from `createChoices` holds the approved story's id, the current choices and
 * those last saved. Ticking a box changes the session, and the save button sends the choices off.
 * After a successful save `onSaved` tells the parent, while a new `approvals` value from the
 * parent makes the session load again.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { sectionHeadings } from '@/contract/biography/presentation';
import { presentationSections } from '@/contract/biography/records';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CheckBox } from '@/ui/forms/CheckBox';
import { LoadingState } from '@/ui/LoadingState';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type Choices, createChoices } from '../../story/choices';

interface PermissionsProps {
  onSaved?: () => void;
  /** Changes when another version may have been approved. */
  approvals?: number;
}

/**
 * The first entry is the field's name in `choices`, used both to read the box and to write the
 * change. `as const` keeps the names literal, so a misspelt one does not compile.
 */
const identity = [
  ['nameApproved', 'Share my display name'],
  ['titleApproved', 'Share my professional headline'],
  ['portraitApproved', 'Use my profile portrait'],
] as const;

/** What readers may see of the approved biography. */
export function MirelPresentationPermissions({ onSaved, approvals }: PermissionsProps) {
  // The function itself is passed, so React calls it once at mount and the session outlasts later
  // renders.
  const [session] = useState(createChoices);
  const { storyId } = useStore(session.store);
  const { problem } = useTaskOf(session.tasks);
  // Kept apart from the loading effect on purpose of timing: a cleanup there would run at every
  // change of `approvals` and close the tasks of a session still in use.
  useEffect(() => session.tasks.close, [session]);
  useEffect(() => {
    // Runs at mount and whenever the count changes, say from 0 to 1. A parent that passes no
    // `approvals` gets the one load at mount.
    void session.load();
  }, [session, approvals]);

  // Three cases: undefined means not known yet, another falsy value means that no story is
  // approved and brings the hint, and an id brings the list of choices.
  if (storyId === undefined) return <LoadingState />;
  return (
    <Card style={styles.panel}>
      {storyId ? (
        <ChoiceList session={session} onSaved={onSaved} />
      ) : (
        <>
          <Text variant="strong">Presentation permissions</Text>
          <Text variant="note" color="softText">
            Approve a professional biography first. Then you can choose which parts are shown in the
            professional design.
          </Text>
        </>
      )}
      {problem !== '' && <Banner kind="error" message={problem} />}
    </Card>
  );
}

function ChoiceList({ session, onSaved }: { session: Choices; onSaved?: () => void }) {
  // `saved` is compared with `choices` by identity, not by content, to decide on the banner at the
  // end. This relies on a change putting a new object in place: after a save both are the same
  // object and the banner shows, after the next tick they differ and it goes.
  const { choices, saved } = useStore(session.store);
  const { isBusy } = useTaskOf(session.tasks);
  const save = async () => {
    // The parent hears only of a save that succeeded. A problem is shown by
    // `MirelPresentationPermissions`, which watches the same tasks.
    if (await session.save()) onSaved?.();
  };
  // The two groups of boxes write differently: an identity box sets its field to the new value,
  // whereas a section box ignores that value and toggles the section's membership in
  // `visibleSections`.
  return (
    <>
      <Text variant="strong">Professional story presentation</Text>
      <Text variant="note" color="softText">
        Choose exactly what viewers may see in your approved biography. Display name, professional
        title and portrait are separate choices. These settings do not publish a draft or change
        your Mirel facts.
      </Text>
      <View>
        {identity.map(([name, label]) => (
          <CheckBox
            key={name}
            label={label}
            isChecked={choices[name]}
            onChange={(isChecked) => session.change({ [name]: isChecked })}
          />
        ))}
      </View>
      <Text variant="strong">Visible biography sections</Text>
      <View>
        {presentationSections.map((section) => (
          <CheckBox
            key={section}
            label={sectionHeadings[section]}
            isChecked={choices.visibleSections.includes(section)}
            onChange={() => session.toggleSection(section)}
          />
        ))}
      </View>
      <Text variant="note" color="mutedText">
        A hidden section will be removed from the response, not just concealed on your phone. If the
        source information changes or you withdraw publication, the biography stops being shared.
      </Text>
      <Button
        compact
        kind="quiet"
        label="Save my presentation choices"
        busy={isBusy}
        onPress={() => void save()}
      />
      {saved === choices && (
        <Banner message="Saved for this approved biography version. No new publication was made." />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
});
