/*
 * Shows the management section of the card editor: a button that asks for the version history, the
 * history itself as plain text, and a button that starts archiving. Both buttons hand the shared
 * studio to functions of studio/managing and are disabled while the studio is busy. The history
 * comes back through the studio state, not as a return value.
 */
import { formatMoment } from '@/base/dates';
import type { BcgCardVersion } from '@/contract/cards/records';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { confirmArchive, inspectVersions } from '../../../studio/managing';
import { useIsBusy, useStudio, useStudioState } from '../../studioContext';
import { Disclosure } from '../controls';

/**
 * Caps the rows at the first 30 entries in stored order; nothing is sorted here, so of 45 versions
 * the last 15 in the array stay out.
 */
const maxVersions = 30;

export function ManagingTools() {
  const studio = useStudio();
  const disabled = useIsBusy();
  // While this is unset, neither rows nor the read-only note appear. An empty array counts as set
  // and shows the note alone.
  const versions = useStudioState((state) => state.versions);
  return (
    <Disclosure icon="settings-outline" label="Manage card">
      <Text variant="strong">Card management — owner only</Text>
      <Text variant="note" color="mutedText">
        Archived cards are removed from your active library. Previously exported copies cannot be
        remotely deleted.
      </Text>
      <Button
        compact
        kind="quiet"
        label="View version history"
        disabled={disabled}
        onPress={() => void inspectVersions(studio)}
      />
      {versions && (
        <>
          {versions.slice(0, maxVersions).map((version) => (
            <Text key={version.version} variant="note">
              {describe(version)}
            </Text>
          ))}
          <Text variant="caption" color="mutedText">
            History is read-only here. Restoring a prior revision requires verified snapshot support
            and does not overwrite published content.
          </Text>
        </>
      )}
      <Button
        compact
        kind="danger"
        label="Archive card"
        disabled={disabled}
        onPress={() => confirmArchive(studio)}
      />
    </Disclosure>
  );
}

/**
 * Version 3 titled "Shop" becomes "Revision 3 — Shop" plus the formatted time; trim drops the
 * trailing space should that time be empty.
 */
const describe = ({ version, title, savedAt }: BcgCardVersion) =>
  `Revision ${version} — ${title} ${formatMoment(savedAt)}`.trim();
