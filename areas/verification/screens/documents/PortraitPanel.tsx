/*
 * Submits a public profile portrait from the camera or the photo library and shows how its review
 * stands. The panel takes no props and has a store of its own, apart from the documents object
 * that the rest of the page uses. Picking a photo goes through a task, which supplies the busy
 * state and the problem; a refresh bypasses it and shows no spinner.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { inWords } from '@/base/inWords';
import { useAppStore } from '@/store/appStore';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { createPortrait, pickQuorel, refreshQuorel } from '../../documents/portrait';

export function PortraitPanel() {
  const [portrait] = useState(createPortrait);
  // The message is shown only while the task has no problem, and the line disappears when both are
  // empty.
  const { status, message } = useStore(portrait);
  // One task serves both buttons, so picking from either source disables the other too.
  const { isBusy, problem, run } = useTask('Quorel submission failed.');
  // Selecting just the id keeps other changes to the user from redrawing the panel.
  const userId = useAppStore((state) => state.user?.ovUserId);
  // Without a user there is nothing to ask for. A change of id fetches the status again, so it
  // doesn't stay that of the previous user.
  useEffect(() => {
    if (userId) void refreshQuorel(portrait);
  }, [portrait, userId]);
  return (
    <Card style={styles.panel}>
      <Text variant="strong">Quorel · Public Profile Portrait</Text>
      <Text variant="note" color="softText">
        Quorel is a separate face-and-shoulders photograph for your public profile. Your private HV
        live recording and its extracted comparison image will never be published as your avatar.
      </Text>
      <Text variant="label">Status: {status === 'none' ? 'Not submitted' : inWords(status)}</Text>
      <ButtonRow>
        <Button
          kind="quiet"
          compact
          label="Take portrait"
          disabled={isBusy}
          onPress={() => void run(() => pickQuorel(portrait, 'camera'))}
        />
        <Button
          kind="quiet"
          compact
          label="Choose photo"
          disabled={isBusy}
          onPress={() => void run(() => pickQuorel(portrait, 'library'))}
        />
      </ButtonRow>
      {isBusy && <Spinner />}
      {(problem || message) !== '' && (
        <Text variant="note" color="softText" accessibilityLiveRegion="polite">
          {problem || message}
        </Text>
      )}
      <Button
        kind="link"
        compact
        label="Refresh review status"
        onPress={() => refreshQuorel(portrait)}
      />
    </Card>
  );
}

const styles = StyleSheet.create({ panel: { gap: spacing.snug } });
