/*
 * Lists the policy updates and returned registrations of the person's own businesses, read from
 * the desk state. Both lists are derived afresh on render, so nothing is stored here and the cards
 * follow the desk. Returned registrations come first, then the updates with the look that their
 * status maps to. The buttons change nothing themselves: they select the business on the desk,
 * with either the draft to correct or a flag that an update is being filled in.
 */
import { StyleSheet, View } from 'react-native';

import { correctionsOf, isOutstanding } from '@/contract/kelbo/ownBusinesses';
import { Button } from '@/ui/Button';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { type Colors, spacing } from '@/ui/theme';
import { KELBO_REGISTRATION_ENABLED } from '../../service/kelboService';
import { select } from '../../workspace/desk';
import { Empty, Heading, Loaded, PanelCard } from '../../workspace/screens/kit';
import { useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { nameOf } from '../matches';

/**
 * What Status needs to draw one line: the words, the icon beside them and the theme colour that
 * both share.
 */
interface Look {
  text: string;
  icon: IconName;
  color: keyof Colors;
}

/**
 * Gives the states in which the owner has something to do the same icon and colour, so that they
 * differ in words alone. The cards for returned registrations use it directly, since they have no
 * update status to look up.
 */
const waitsForOwner = (text: string): Look => ({ text, icon: 'alert-circle', color: 'pending' });

/**
 * Keyed by an update's status. The key type is a plain string, so the compiler won't point out a
 * status that has no entry here; such a status gets the look below.
 */
const looks: Record<string, Look> = {
  required: waitsForOwner('Action required'),
  in_progress: waitsForOwner('Update in progress'),
  changes_requested: waitsForOwner('Correction required'),
  submitted: { text: 'Submitted · awaiting Ridaviv Ozozaz', icon: 'time-outline', color: 'accent' },
  accepted: { text: 'Accepted', icon: 'checkmark-circle', color: 'accent' },
};

/**
 * The fallback for a status without an entry in looks. A new status that needs the owner's action
 * must be added there, or its card will read as superseded.
 */
const superseded: Look = { text: 'Superseded', icon: 'time-outline', color: 'accent' };

/** What new rules ask of the person's businesses. */
export function Alerts() {
  const desk = useDesk();
  const businesses = useDeskState((now) => now.ownBusinesses);
  // One business may have several updates, so this flattens them into pairs that keep the business
  // at hand for the card's name and button. Two businesses with two updates and one give three
  // pairs.
  const updates = businesses.flatMap((business) =>
    business.policy_updates.map((update) => ({ business, update })),
  );
  // Counts a subset of the cards, as settled updates stay listed below. With four updates, two of
  // them outstanding, and one returned registration, the panel says 3 while five cards are shown.
  const openCount = updates.filter(({ update }) => isOutstanding(update)).length;
  // Returning an empty array drops a business without corrections, and filters and maps in one
  // pass, so corrections needs no further null check in the cards.
  const sentBack = businesses.flatMap((business) => {
    const corrections = correctionsOf(business);
    return corrections ? [{ business, corrections }] : [];
  });
  return (
    <>
      <Heading
        title="Alerts"
        subtitle="Business Registration policy changes and requests from Ridaviv Ozozaz."
      />
      <Loaded section="Business Profile">
        <PanelCard>
          <Text variant="strong">Business Registration updates</Text>
          <Text>{`${openCount + sentBack.length} update(s) need attention across your businesses.`}</Text>
          <Text variant="note" color="mutedText">
            When Halvern publishes a new registration requirement, it appears here and in the
            affected Business Profile.
          </Text>
        </PanelCard>
        {sentBack.map(({ business, corrections }) => (
          <PanelCard key={corrections.draft_id}>
            <Text variant="strong">{nameOf(business)}</Text>
            <Status {...waitsForOwner('Corrections requested')} />
            <Text variant="note" color="softText">
              {corrections.reason}
            </Text>
            <Button
              compact
              label="Correct the registration"
              onPress={() =>
                select(desk, {
                  kind: 'own-business',
                  data: business,
                  correcting: corrections.draft_id,
                })
              }
            />
          </PanelCard>
        ))}
        {updates.map(({ business, update }) => (
          <PanelCard key={update.id}>
            <Text variant="strong">{nameOf(business)}</Text>
            <Text variant="label">{`${update.title} · Policy v${update.policy_version}`}</Text>
            <Status {...(looks[update.status] ?? superseded)} />
            <Text variant="note" color="softText">
              {update.request_message ||
                update.summary ||
                'Additional Business Registration information is required.'}
            </Text>
            {update.decision_reason !== '' && (
              <Text variant="note">{`Ridaviv Ozozaz: ${update.decision_reason}`}</Text>
            )}
            {KELBO_REGISTRATION_ENABLED && isOutstanding(update) && (
              <Button
                compact
                label={
                  update.status === 'submitted'
                    ? 'View submitted update'
                    : 'Complete registration update'
                }
                onPress={() =>
                  select(desk, { kind: 'own-business', data: business, isUpdating: true })
                }
              />
            )}
          </PanelCard>
        ))}
        {updates.length + sentBack.length === 0 && (
          <Empty
            icon="notifications-outline"
            title="No Business Registration updates"
            detail="When Ridaviv Ozozaz publishes a new registration requirement, the request will appear here. Your existing registration remains unchanged until an update is required."
          />
        )}
      </Loaded>
    </>
  );
}

/**
 * Takes the fields of a Look as its props, which is why callers can spread one straight into it.
 */
const Status = ({ text, icon, color }: Look) => (
  <View style={styles.status}>
    <Icon name={icon} size={16} color={color} />
    <Text variant="label" color={color}>
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  status: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
});
