import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { spacing } from '@/ui/theme';
import {
  G_IMPORTABLE_FIELDS,
  importApprovedFields,
  safeProfileCandidates,
} from '../../company/profileImport';
import { toggled } from '../../company/wizard';
import { errorText } from '../../studio/studio';
import { Hint } from './parts';
import type { StepProps } from './steps.types';

const labels = { name: 'Display name', phone: 'Telephone' };

/** Takes the own name and number over, if the person says so. */
export function ProfileImport({ onChange, onMessage }: Pick<StepProps, 'onChange' | 'onMessage'>) {
  const user = useAppStore((state) => state.user);
  const [isOpen, setOpen] = useState(false);
  const [chosen, setChosen] = useState<string[]>([]);
  const candidates = safeProfileCandidates(user);
  const keys = G_IMPORTABLE_FIELDS.filter((key) => candidates[key]);

  function importSelectedProfile() {
    if (!user?.apiSessionToken) {
      return onMessage('Sign in to Orvanta before importing profile fields.');
    }
    try {
      const owner = user.ovUserId ?? '';
      const { fields } = importApprovedFields(owner, 'business', [], candidates, chosen);
      onChange(Object.fromEntries(fields.map(({ key, value }) => [key, value])));
      setOpen(false);
      setChosen([]);
      onMessage('');
    } catch (error) {
      onMessage(errorText(error));
    }
  }

  return (
    <>
      <Button
        kind="quiet"
        icon="person-outline"
        trailingIcon={isOpen ? 'chevron-up' : 'chevron-down'}
        label="Import selected Orvanta profile fields (optional)"
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <Card style={styles.panel}>
          <Hint>
            Nothing is imported automatically. Select only the fields you authorize. You can edit
            them afterward. No verified badges are added.
          </Hint>
          {keys.length > 0 ? (
            <View style={styles.chips}>
              {keys.map((key) => {
                const isChosen = chosen.includes(key);
                return (
                  <Chip
                    key={key}
                    label={`${isChosen ? 'Selected' : 'Select'}: ${labels[key]}`}
                    selected={isChosen}
                    onPress={() => setChosen(toggled(chosen, key))}
                  />
                );
              })}
            </View>
          ) : (
            <Hint>No permitted account fields are available to import.</Hint>
          )}
          <Button
            compact
            kind="quiet"
            label="Import only selected fields"
            onPress={importSelectedProfile}
          />
        </Card>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
