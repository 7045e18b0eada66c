/*
 * Shows claims under a heading for each group, every claim with its trust wording. `groupClaims`
 * decides which groups appear and in what order, and `ClaimRow` draws the single claim.
 * `onPrivacy` is both the handler for visibility and the sign that the viewer is the owner:
 * without it a row has no buttons.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';

import type { MirelClaim } from '@/contract/biography/records';
import { Icon, type IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { type ClaimGroup, canBeConfirmed, evidence, groupClaims } from '../../profile/claims';

interface ClaimListProps {
  claims: readonly MirelClaim[];
  /** For the owner. */
  onPrivacy?: (claim: MirelClaim) => void;
}

/**
 * Keyed by the full `ClaimGroup` type, so a group added there without an icon here does not
 * compile.
 */
const icons: Record<ClaimGroup, IconName> = {
  'Professional Identity': 'people-outline',
  Education: 'school-outline',
  'Employment History': 'briefcase-outline',
  Skills: 'construct-outline',
  Certifications: 'document-text-outline',
  Languages: 'language-outline',
  'Businesses & Affiliations': 'business-outline',
  'Projects & Portfolio': 'cube-outline',
  Achievements: 'ribbon-outline',
  'Professional Membership': 'people-circle-outline',
  'Orvanta Activity': 'sparkles-outline',
  'Professional Story': 'layers-outline',
};

/**
 * `own` holds the claims of one group. The line is drawn above every row but the first, so three
 * claims get two lines and a single claim none.
 */
export const ClaimList = ({ claims, onPrivacy }: ClaimListProps) =>
  groupClaims(claims).map(([group, own]) => (
    <View key={group}>
      <View style={styles.heading}>
        <Icon name={icons[group]} size={20} color="mutedText" />
        <Text variant="heading">{group}</Text>
      </View>
      {own.map((claim, index) => (
        <ClaimRow key={claim.id} claim={claim} hasLine={index > 0} onPrivacy={onPrivacy} />
      ))}
    </View>
  ));

interface ClaimRowProps extends Pick<ClaimListProps, 'onPrivacy'> {
  claim: MirelClaim;
  hasLine: boolean;
}

/**
 * The invitation needs both an owner and a claim that `canBeConfirmed` accepts; the visibility
 * button stands on every claim of the owner. Both labels include the statement, so a screen reader
 * can tell the rows apart.
 */
function ClaimRow({ claim, hasLine, onPrivacy }: ClaimRowProps) {
  const colors = useColors();
  const router = useRouter();
  const { id, statement, attestation_count, visibility, temporal_status } = claim;
  const trust = evidence(claim);
  // Icon and colours are derived from the wording, and the test is case-sensitive. Whoever rewords
  // the texts of `evidence` has to keep this check in step.
  const isVerified = trust.includes('verified');
  // Route parameters travel as text, hence the conversion: a count of 3 is sent as "3". The
  // statement goes along with the id.
  const invite = () =>
    router.push({
      pathname: '/mirel-invite',
      params: { claimId: id, statement, count: String(attestation_count) },
    });
  return (
    <View style={[styles.row, hasLine && { borderTopWidth: 1, borderColor: colors.border }]}>
      <View style={styles.words}>
        <Text>{statement}</Text>
        <View style={styles.trust}>
          <Icon
            name={isVerified ? 'checkmark-circle' : 'ellipse-outline'}
            size={16}
            color={isVerified ? 'success' : 'mutedText'}
          />
          <Text variant="caption" color={isVerified ? 'softText' : 'mutedText'}>
            {trust}
          </Text>
          {temporal_status === 'historical' && <Pill label="Historical" />}
        </View>
      </View>
      {onPrivacy && canBeConfirmed(claim) && (
        <IconButton
          icon="people-outline"
          label={`Invite contacts to confirm: ${statement}`}
          onPress={invite}
        />
      )}
      {onPrivacy && (
        <IconButton
          icon={privacyIcons[visibility] ?? 'eye-outline'}
          label={`Who can see this: ${statement}`}
          onPress={() => onPrivacy(claim)}
        />
      )}
    </View>
  );
}

/**
 * Not every visibility has an entry; a value that is missing here gives undefined, and the row
 * falls back to the open eye. The constant stands below `ClaimRow` but is read only at rendering,
 * when the module has been fully evaluated.
 */
const privacyIcons: Partial<Record<string, IconName>> = {
  private: 'lock-closed-outline',
  contacts: 'people',
};

/**
 * `words` takes the width that the buttons leave, so a long statement wraps instead of pushing
 * them off the row.
 */
const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  row: { flexDirection: 'row', alignItems: 'center', paddingVertical: 10 },
  words: { flex: 1, gap: 2 },
  trust: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 26 },
});
