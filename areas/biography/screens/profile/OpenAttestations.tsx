/*
 * Lists the statements that others want the user to confirm and opens the answering page for the
 * one pressed. The list is fetched at every focus, so coming back from that page brings it up to
 * date. With `owner` set the same list is fetched and then narrowed while rendering.
 */
import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useList } from '@/store/useList';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { spacing } from '@/ui/theme';
import { loadOpenAttestations } from '../../service';

/** What others have asked the person to confirm; with `owner`, only that one's questions. */
export function OpenAttestations({ owner }: { owner?: string }) {
  const router = useRouter();
  const list = useList({
    failure: 'The questions of your contacts could not be loaded.',
    load: async () => (await loadOpenAttestations()).invitations,
  });
  // Also after an answer.
  useFocusEffect(
    useCallback(() => {
      // The callback changes only together with `list`, so rendering again does not by itself
      // cause another refresh.
      void list.refresh();
    }, [list]),
  );
  // The filter stands outside the selector because it makes a new array each time, which
  // `useStore` would take for a change at every check. An empty `owner` counts as none and lets
  // all rows through.
  const rows = useStore(list.store, (now) => now.rows).filter(
    ({ owner_id }) => !owner || owner_id === owner,
  );
  // Without rows the heading goes too, both before the first result and once nothing is left to
  // answer.
  if (!rows.length) return null;
  return (
    <View style={styles.section}>
      <SectionLabel>Waiting for your confirmation</SectionLabel>
      <Card padded={false}>
        {rows.map(({ id, owner_name, statement }, index) => (
          <ListRow
            key={id}
            inset
            chevron
            separator={index > 0}
            title={statement}
            note={`${owner_name} asks whether this is true`}
            leading={<Icon name="help-circle-outline" color="accent" />}
            onPress={() =>
              router.push({ pathname: '/mirel-attestation', params: { invitationId: id } })
            }
          />
        ))}
      </Card>
    </View>
  );
}

const styles = StyleSheet.create({ section: { gap: spacing.small } });
