/*
 * Lists the businesses that the user follows, and lets them follow the one just found. The list
 * comes from the tailors state, while the status line combines that state with the findTailor
 * state. Tapping a row hands the saved business to loadFollowedTailor; following and unfollowing
 * go through followBusiness and confirmUnfollowBusiness, and the list redraws when the shared
 * state changes.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { Section } from '../../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { statusOf } from '../../handshakes/askForHandshake';
import { findTailor, loadFollowedTailor } from '../../handshakes/findTailor';
import { confirmUnfollowBusiness, followBusiness } from '../../handshakes/followBusiness';
import { tailors, tailorsLoader } from '../../handshakes/tailors';

/**
 * The first six are drawn, in the order of the store. With nine followed, the other three are not
 * shown here, though they stay in the state.
 */
const maxShown = 6;

export function Following() {
  const workspace = useWorkspace();
  // The whole tailors state is taken, not just the followed list, because statusOf needs it too.
  const known = useSlice(tailors, (now) => now);
  const followed = known.followedBusinesses;
  // The text depends on both states, so it is worked out anew from the latest known when either of
  // them changes.
  const status = useSlice(findTailor, (now) => statusOf(now, known));
  const following = useTask('Could not follow this business now.');
  // The follow button passes no business along: followBusiness gets the workspace alone and has to
  // find its subject there. An empty list goes to RecordsStatus with its loader, so that the
  // loading state can be taken into account.
  return (
    <Section title="Following" note="Saved tailors you can return to without searching again.">
      {status !== '' && <Text variant="note">{status}</Text>}
      <Button
        compact
        kind="quiet"
        label="Follow Found Business"
        busy={following.isBusy}
        onPress={() => following.run(() => followBusiness(workspace))}
      />
      {followed.length ? (
        <Card padded={false}>
          {followed.slice(0, maxShown).map((business, index) => {
            // The fallback also goes into the label of the close button, so a business without a
            // name is still announced as "Stop following Tailor Business". That button and a long
            // press on the row lead to the same confirmation.
            const name = business.businessName || 'Tailor Business';
            return (
              // The button stands beside the row: a screen reader doesn't look for one within another.
              <View key={business.id} style={styles.business}>
                <View style={styles.fill}>
                  <ListRow
                    inset
                    separator={index > 0}
                    title={name}
                    note={
                      groupNumber(business.businessPhone) ||
                      business.businessCategory ||
                      'Saved business'
                    }
                    leading={<Avatar name={name} uri={business.businessLogoUri} size={40} />}
                    onPress={() => loadFollowedTailor(workspace, business)}
                    onLongPress={() => confirmUnfollowBusiness(workspace, business)}
                  />
                </View>
                <IconButton
                  icon="close"
                  size={18}
                  color="mutedText"
                  label={`Stop following ${name}`}
                  onPress={() => confirmUnfollowBusiness(workspace, business)}
                />
              </View>
            );
          })}
        </Card>
      ) : (
        <RecordsStatus
          loader={tailorsLoader}
          records={followed}
          empty={{
            icon: 'bookmark-outline',
            title: 'No followed businesses',
            note: 'Load a card and tap Follow to save a tailor here.',
          }}
        />
      )}
    </Section>
  );
}

/**
 * The row's wrapper takes the width that the close button leaves, so a long name can't push the
 * button off the card.
 */
const styles = StyleSheet.create({
  business: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
