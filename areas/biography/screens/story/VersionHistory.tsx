/*
 * Lists the versions of a biography while the composer's store holds a history. The list gets
 * there through reviewHistory, and hiding it means setting it back to undefined, so the next look
 * asks the server again.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatDay } from '@/base/dates';
import { inWords } from '@/base/inWords';
import type { MirelStoryVersion } from '@/contract/biography/records';
import { Button } from '@/ui/Button';
import { CardParts } from '@/ui/records/CardParts';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Composer } from '../../story/composer';

/**
 * Being published isn't yet being visible: with is_shown false the version is called "Approved". A
 * status other than "published" or "withdrawn" falls through to "Draft".
 */
const stateOf = ({ status, is_shown }: MirelStoryVersion): string => {
  if (status === 'published') return is_shown ? 'Published' : 'Approved';
  return status === 'withdrawn' ? 'Withdrawn' : 'Draft';
};

export function VersionHistory({ composer }: { composer: Composer }) {
  // Undefined hides the panel, while an empty list still shows it, with "0 versions" and the
  // button that hides it.
  const history = useStore(composer.store, (state) => state.history);
  if (!history) return null;
  return (
    <View style={styles.panel}>
      <Text variant="strong">Version history — {history.length} versions</Text>
      {history.length > 0 && (
        <CardParts>
          {history.map((version) => (
            <Version key={version.id} version={version} />
          ))}
        </CardParts>
      )}
      <Button
        compact
        kind="link"
        label="Hide history"
        onPress={() => composer.store.setState({ history: undefined })}
      />
    </View>
  );
}

/**
 * An empty revision_action means that there is nothing to say about a revision, so that line is
 * left out.
 */
function Version({ version }: { version: MirelStoryVersion }) {
  const { style, created_at, short_text, revision_action } = version;
  return (
    <View style={styles.version}>
      <Text variant="label">
        {[stateOf(version), style, formatDay(Date.parse(created_at))].join(' · ')}
      </Text>
      <Text variant="note" color="softText" numberOfLines={3}>
        {short_text}
      </Text>
      {revision_action !== '' && (
        <Text variant="caption" color="mutedText">
          Revision: {inWords(revision_action)}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.small },
  version: { gap: spacing.tiny },
});
