/*
 * Lets chiefs edit the upload limits and accepted formats for catalogues, and tells them whether a
 * policy is in force. The typed texts live in the store from policyEditor(page), not in component
 * state, so the form and the status line read the same data. Typing writes to that store, and the
 * load and save actions are handed only the page. The tasks from policyTasks(page) tell both
 * components when work is running.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { CatalogPolicy } from '@/contract/catalogPolicy';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import {
  loadCcCatalogMediaPolicy,
  policyEditor,
  policyTasks,
  saveCcCatalogMediaPolicy,
} from '../../catalog/catalogPolicy';
import { limitOf, limits, typeLists } from '../../catalog/mediaLimits';
import { isSuperAdmin } from '../../consoleAccess';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';

/** What tailors and businesses may upload to their catalogues. Only chiefs see it. */
export function CatalogPolicyEditor() {
  const isChief = useAppStore(({ user }) => isSuperAdmin(user));
  // Editor is a component of its own so that its hooks, and with them the policy store, are
  // reached only after the check passes. For others the result is false, which React draws as
  // nothing.
  return isChief && <Editor />;
}

function Editor() {
  const page = useConsole();
  const editor = policyEditor(page);
  const { texts, isLoaded } = useStore(editor);
  const { isBusy } = useTaskOf(policyTasks(page));
  // setState merges only the top level of the store, so the other texts must be spread in too.
  // Without that, typing in one field would drop the rest.
  const type = (id: keyof CatalogPolicy, text: string) =>
    editor.setState({ texts: { ...texts, [id]: text } });
  // Number fields keep only digits and dots: "12a.5" becomes "12.5" and "-5" becomes "5". "1.2.3"
  // passes that filter, so the error depends on limitOf returning null. The format lists are
  // stored as typed. With no policy loaded and no task running, the button loads again in place of
  // saving.
  return (
    <Block title="BROVIK MANAGER — T/B CATALOG MEDIA POLICY">
      <Card style={styles.card}>
        <IconTile icon="images-outline" tint="mauve" />
        <View style={styles.words}>
          <Text variant="strong">Catalog Storage & Upload Governance</Text>
          <Text variant="note" color="mutedText">
            Ridaviv Ozozaz is authoritative for T/B Catalog storage, media counts, file sizes, video
            duration and accepted formats. Zero or blank values disable that allowance.
          </Text>
          <Status />
        </View>
      </Card>
      <Card style={styles.fields}>
        {limits.map(({ id, label, placeholder, unit }) => (
          <TextField
            key={id}
            label={label.toUpperCase()}
            placeholder={placeholder}
            inputMode="decimal"
            value={texts[id]}
            onChangeText={(text) => type(id, text.replace(/[^\d.]/g, ''))}
            error={limitOf(texts[id], unit) === null ? 'Enter a number.' : undefined}
          />
        ))}
        {typeLists.map(({ id, label, initial }) => (
          <TextField
            key={id}
            label={label}
            placeholder={initial}
            autoCapitalize="none"
            autoCorrect={false}
            value={texts[id]}
            onChangeText={(text) => type(id, text)}
          />
        ))}
        {isLoaded || isBusy ? (
          <Button
            label="SAVE CATALOG MEDIA POLICY"
            busy={isBusy}
            busyLabel="SAVING…"
            onPress={() => void saveCcCatalogMediaPolicy(page)}
          />
        ) : (
          <Button
            kind="quiet"
            label="Load the policy again"
            onPress={() => void loadCcCatalogMediaPolicy(page)}
          />
        )}
      </Card>
    </Block>
  );
}

function Status() {
  const page = useConsole();
  const { isLoaded, isConfigured, version } = useStore(policyEditor(page));
  const { isBusy } = useTaskOf(policyTasks(page));
  // The order matters: a running task hides the other states, and isConfigured and version count
  // only once isLoaded is true. Loaded and configured with version 3 gives "Configured · Policy
  // v3". The const tuples keep the colour names as literals, not plain strings.
  const [text, color] = isBusy
    ? (['Loading policy…', 'mutedText'] as const)
    : !isLoaded
      ? (['The policy could not be loaded', 'dangerText'] as const)
      : isConfigured
        ? ([`Configured · Policy v${version}`, 'success'] as const)
        : (['Not configured · T/B media uploads remain blocked', 'warning'] as const);
  return (
    <Text variant="label" color={color}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', gap: spacing.snug },
  words: { flex: 1, gap: spacing.tiny },
  fields: { gap: spacing.medium },
});
