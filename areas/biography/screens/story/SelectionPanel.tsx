/*
 * Collects what a biography draft is made from: the readers, the facts they may see, a writing
 * style and the owner's consent. The claims come in as a prop, while all choices live in the
 * composer's store and are changed through the story steps. The chosen audience narrows the claims
 * on offer, and the selection then decides whether a draft can be generated. DraftPanel borrows
 * the reader list for its consent sentence.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { inTitle } from '@/base/inWords';
import { type Audience, type MirelClaim, writingStyles } from '@/contract/biography/records';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { CheckBox } from '@/ui/forms/CheckBox';
import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type Composer, claimsFor } from '../../story/composer';
import {
  askToRevoke,
  build,
  chooseAudience,
  chooseStyle,
  toggle,
  toggleConsent,
} from '../../story/steps';

/**
 * The value is what the store holds, and the label is what people read here and in the approval.
 * The Audience type rejects a value the contract doesn't know.
 */
export const readers: { value: Audience; label: string }[] = [
  { value: 'orvanta_users', label: 'Orvanta Users' },
  { value: 'contacts', label: 'Contacts Only' },
  { value: 'public', label: 'Public' },
];

/**
 * Made once from the contract's list, so a style added there is offered here as well.
 */
const styleChoices = writingStyles.map((value) => ({ value, label: inTitle(value) }));

/**
 * Tells two empty cases apart. Given all claims rather than the offered ones, it can see whether
 * facts exist at all: with three claims and none open to the readers it suggests other readers,
 * with no claims it suggests continuing in Mirel.
 */
const nothingOffered = (claims: readonly MirelClaim[]) =>
  claims.length
    ? {
        title: 'None of your facts is open to these readers yet',
        note: 'Choose other readers, or change who can see a fact: the sign beside it in your profile does that.',
      }
    : {
        title: 'Your professional story starts in Mirel',
        note: 'Continue building your Mirel professional identity. Your story will be prepared here from the information you approve.',
      };

interface SelectionPanelProps {
  composer: Composer;
  claims: readonly MirelClaim[];
}

/** What goes into a draft: readers, claims, style and the owner's consent. */
export function SelectionPanel({ composer, claims }: SelectionPanelProps) {
  // The selection is a list of claim ids, and a box is ticked when its claim's id is in it. A
  // non-empty granted list brings up the button to revoke all permissions, even when nothing is
  // selected.
  const { audience, selected, style, hasConsent, granted } = useStore(composer.store);
  // A running task locks the fact boxes and the revoke button and marks the generate button as
  // busy. The readers, the style and the consent stay open to change meanwhile.
  const { isBusy, problem } = useTaskOf(composer.tasks);
  // Worked out anew on each render, so another audience changes the list at once. Generating needs
  // consent and at least one selected id, and it is the selection that is tested, not the length
  // of this list.
  const offered = claimsFor(claims, audience);
  return (
    <>
      <View style={styles.section}>
        <Text variant="strong">Who may view an approved story?</Text>
        <ChipChoices
          choices={readers}
          chosen={audience}
          onChoose={(chosen) => chooseAudience(composer, chosen)}
        />
        <Text variant="note" color="mutedText">
          Only source facts permitted for this audience can appear. Public is currently limited to
          authorized Orvanta profile viewers.
        </Text>
      </View>
      <View style={styles.section}>
        <Text variant="strong">Choose your professional information</Text>
        <Card padded={false}>
          {offered.map((claim, index) => (
            <CheckBox
              key={claim.id}
              inset
              separator={index > 0}
              caption={inTitle(claim.category) || 'Professional fact'}
              label={claim.statement}
              isChecked={selected.includes(claim.id)}
              disabled={isBusy}
              onChange={() => void toggle(composer, claim.id)}
            />
          ))}
          {!offered.length && <EmptyState icon="briefcase-outline" {...nothingOffered(claims)} />}
        </Card>
      </View>
      <View style={styles.section}>
        <Text variant="strong">Writing style</Text>
        <ChipChoices
          choices={styleChoices}
          chosen={style}
          onChoose={(chosen) => chooseStyle(composer, chosen)}
        />
      </View>
      <CheckBox
        label="I permit Orvanta to use only my selected Mirel facts to prepare an unpublished biography draft. I may revoke this permission."
        isChecked={hasConsent}
        onChange={() => toggleConsent(composer)}
      />
      <Button
        label="Generate my biography draft"
        disabled={!hasConsent || !selected.length}
        busy={isBusy}
        onPress={() => void build(composer)}
      />
      {problem !== '' && <Banner kind="error" message={problem} />}
      {granted.length > 0 && (
        <Button
          compact
          kind="danger"
          label="Revoke all biography permissions"
          disabled={isBusy}
          onPress={() => askToRevoke(composer)}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  section: { gap: spacing.snug },
});
