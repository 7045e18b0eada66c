/*
 * Shows the address and phone number of one business, loaded by its uid when the component appears
 * and again when the uid changes. The load runs through a task, whose problem text takes the place
 * of the address and brings up a retry button that starts the same load.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import {
  type BrovikBusinessProfile,
  getBusinessProfile,
} from '../../records/people/businessProfiles';

interface BusinessPlaceProps {
  /** What it is the place for. */
  title: string;
  uid: string;
  name: string;
  /** It has a frame already. */
  isInCard?: boolean;
}

/** Where a client finds a business, or sends something back to. */
export function BusinessPlace({ title, uid, name, isInCard = false }: BusinessPlaceProps) {
  // Undefined means no answer yet, null an answer without a profile. Only the first shows the
  // loading text.
  const [profile, setProfile] = useState<BrovikBusinessProfile | null>();
  const loading = useTask('The address could not be loaded.');
  const load = () =>
    loading.run(async (isCurrent) => {
      const found = await getBusinessProfile(uid);
      // An answer that is no longer current is dropped, so it can't overwrite a newer one.
      if (isCurrent()) setProfile(found);
    });
  // load is a new function on each render. As an effect event it can stay out of the dependencies,
  // so only a new uid reloads.
  const start = useEffectEvent(load);
  useEffect(() => void start(), [uid]);
  // Empty parts are filtered out before joining: a phone number without an address gives one line
  // and no blank one above it.
  const address = [profile?.businessAddress, groupNumber(profile?.businessPhone ?? '')]
    .filter(Boolean)
    .join('\n');
  const words =
    profile === undefined
      ? 'Loading the address…'
      : address || 'No address given. Ask for it in a message.';
  const Frame = isInCard ? View : Card;
  return (
    <Frame style={styles.card}>
      <SectionLabel>{title}</SectionLabel>
      <Text variant="strong">{profile?.businessName || name}</Text>
      <Text selectable color="softText">
        {loading.problem || words}
      </Text>
      {loading.problem !== '' && (
        <Button compact kind="link" label="Try again" onPress={() => void load()} />
      )}
    </Frame>
  );
}

const styles = StyleSheet.create({ card: { gap: spacing.small } });
