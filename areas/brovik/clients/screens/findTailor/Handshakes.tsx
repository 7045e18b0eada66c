/*
 * Lets a client look up a tailor's business by ID, pick one from the results, and send a handshake
 * or a service request to it. The search text, the results and the chosen tailor live in the
 * findTailor slice, while existing handshakes come from the tailors slice, so the components here
 * hold no search state of their own. Typing and choosing change the slice, and the change decides
 * what is shown: a found tailor replaces the result list with the recipient card. The handshakes
 * stay listed below in either case.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { BrovikBusinessHandshake } from '../../../records/people/handshakes';
import { normalizeTailorIdentity } from '../../../records/people/tailorIdentity';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { Section } from '../../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import {
  isAskedByClient,
  sendClientHandshakeRequest,
  standingWith,
  statusOf,
} from '../../handshakes/askForHandshake';
import {
  changeTailorSearch,
  chooseTailor,
  findTailor,
  findTailorById,
  isSearching,
  requestFromFound,
} from '../../handshakes/findTailor';
import { tailors, tailorsLoader } from '../../handshakes/tailors';
import { MessageButton } from '../MessageButton';
import { CatalogButton } from './CatalogButton';

/**
 * Results after the twentieth are dropped from the list, so a longer match list has to be narrowed
 * by the search text.
 */
const maxResults = 20;
/**
 * Takes the first eight in the order the slice holds them; nothing is sorted here.
 */
const maxHandshakes = 8;

/**
 * The search row, the status line, then either the recipient or the results, and last the
 * handshakes. The note about having no handshakes depends on an empty search field, so it doesn't
 * compete with results while someone is searching.
 */
export function Handshakes() {
  const workspace = useWorkspace();
  const now = useSlice(findTailor, (state) => state);
  // The whole slice is read because statusOf needs it as well as the handshakes.
  const known = useSlice(tailors, (state) => state);
  const handshakes = known.clientHandshakes;
  // Worked out from the search and the known tailors together. An empty string means there is
  // nothing to say, and the line is then left out.
  const status = statusOf(now, known);
  // A field with only spaces counts as empty: it disables the button, stops the search and brings
  // back the loading or empty state of the handshakes.
  const isEmpty = !now.tailorSearchText.trim();
  // Shared by the button and the keyboard's submit key. The button is disabled for an empty field
  // but the key is not, so the check has to be here too. The promise isn't awaited; progress
  // reaches the field through isSearching.
  const search = () => {
    if (!isEmpty) void findTailorById(workspace);
  };
  return (
    <Section title="Handshakes" note="Connections with tailors you've initiated or received.">
      <View style={styles.search}>
        <View style={styles.field}>
          <SearchField
            value={now.tailorSearchText}
            onChangeText={(text) => changeTailorSearch(workspace, text)}
            placeholder="Enter tailor ID  (e.g. SHOP-BFX-2265)"
            autoCapitalize="characters"
            busy={isSearching(now)}
            onSubmitEditing={search}
          />
        </View>
        <Button
          compact
          kind="quiet"
          label="Search Businesses"
          disabled={isEmpty}
          onPress={search}
          style={styles.button}
        />
      </View>
      {status !== '' && (
        <Text variant="note" color="softText" accessibilityLiveRegion="polite">
          {status}
        </Text>
      )}
      {now.foundTailor ? (
        <Recipient />
      ) : (
        now.tailorResults.length > 0 && (
          <Card padded={false}>
            {now.tailorResults.slice(0, maxResults).map((profile, index) => (
              <ListRow
                key={profile.id}
                inset
                chevron
                separator={index > 0}
                title={profile.businessName || 'Tailor Business'}
                note={
                  profile.stableShopId ||
                  groupNumber(profile.businessPhone) ||
                  profile.businessCountry ||
                  'Business profile'
                }
                leading={
                  <Avatar
                    name={profile.businessName || 'T'}
                    uri={profile.businessLogoUri}
                    size={40}
                  />
                }
                onPress={() => chooseTailor(workspace, profile)}
              />
            ))}
          </Card>
        )
      )}
      {isEmpty && (
        <RecordsStatus
          loader={tailorsLoader}
          records={handshakes}
          empty={{
            icon: 'people-outline',
            title: 'No handshakes yet',
            note: 'Search for a business, select it, then send a handshake.',
          }}
        />
      )}
      <View style={styles.handshakes}>
        {handshakes.slice(0, maxHandshakes).map((handshake, index) => (
          <ClientHandshakeCard key={handshake.id} handshake={handshake} hasLine={index > 0} />
        ))}
      </View>
    </Section>
  );
}

/**
 * The chosen tailor with everything one can do next. It reads the tailor from the slice instead of
 * taking it as a prop, as the two request functions are also given only the workspace and no
 * tailor.
 */
function Recipient() {
  const workspace = useWorkspace();
  const sending = useTask('Could not send handshake request now.');
  const tailor = useSlice(findTailor, (now) => now.foundTailor);
  // Known means that standingWith gives anything but null. It swaps the emphasis of two buttons:
  // for a known tailor "Request Service" is filled, for a new one the handshake is. Both remain
  // usable either way.
  const isKnown = useSlice(tailors, (now) => standingWith(now, tailor) !== null);
  // The parent shows this card only with a found tailor, but the slice's type allows none. The
  // check has to follow the hooks above, since React needs them to run in the same order each
  // time.
  if (!tailor) return null;
  // The catalog and message buttons get this normalized form, not the raw search result, so that
  // they work with the same names for the ID, uid and phone.
  const found = normalizeTailorIdentity(tailor);
  const { businessName, businessLogoUri, businessUid, shopId, businessPhone } = found;
  return (
    <Card style={styles.recipient}>
      <Text variant="overline" color="mutedText">
        HANDSHAKE RECIPIENT
      </Text>
      <View style={styles.person}>
        <Avatar name={businessName} uri={businessLogoUri} size={48} />
        <View style={styles.words}>
          <Text variant="strong">{businessName}</Text>
          <Text variant="note" color="mutedText">
            {[shopId, groupNumber(businessPhone)].filter(Boolean).join(' · ')}
          </Text>
        </View>
      </View>
      <View style={styles.buttons}>
        <CatalogButton tailor={found} />
        <MessageButton partner={{ uid: businessUid, name: businessName, phone: businessPhone }} />
        <Button
          compact
          kind={isKnown ? 'filled' : 'quiet'}
          label="Request Service"
          onPress={() => requestFromFound(workspace)}
          style={styles.button}
        />
        <Button
          compact
          kind={isKnown ? 'quiet' : 'filled'}
          label="Send Handshake to Found Tailor"
          busy={sending.isBusy}
          onPress={() => sending.run(() => sendClientHandshakeRequest(workspace))}
          style={styles.button}
        />
      </View>
    </Card>
  );
}

/**
 * Wording for the two pending states. Any other status is shown in capitals as it is, so
 * "declined" reads "DECLINED", and a new status needs no entry here to be displayed.
 */
const waitingFor: Record<string, string> = {
  pending_business_acceptance: 'WAITING FOR BUSINESS',
  pending_client_acceptance: 'WAITING FOR CLIENT',
};

/**
 * hasLine is false for the first card, so lines stand between cards and not above them.
 */
interface ClientHandshakeCardProps {
  handshake: BrovikBusinessHandshake;
  hasLine: boolean;
}

/**
 * One handshake with its state, and who asked for it as isAskedByClient tells. A declined one
 * changes colour and gets an extra line that points back to the search.
 */
function ClientHandshakeCard({ handshake, hasLine }: ClientHandshakeCardProps) {
  const { status, businessLogoUri } = handshake;
  const name = handshake.businessName || 'Tailor Business';
  const isDeclined = status === 'declined';
  return (
    <ListRow
      separator={hasLine}
      title={name}
      leading={<Avatar name={name} uri={businessLogoUri} size={44} />}
    >
      <Text variant="overline" color={isDeclined ? 'dangerText' : 'warning'}>
        {waitingFor[status] ?? status.toUpperCase()}
      </Text>
      <Text variant="note" color="mutedText">
        {isAskedByClient(handshake)
          ? 'You requested this connection.'
          : 'Waiting for your response.'}
      </Text>
      {isDeclined && (
        <Text variant="note" color="dangerText">
          ✕ Declined. Try searching for another tailor.
        </Text>
      )}
    </ListRow>
  );
}

/**
 * The field starts from a width of 180 and grows. Where the button doesn't fit beside it, the row
 * wraps and the button, which grows too, fills a line of its own.
 */
const styles = StyleSheet.create({
  search: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  field: { flexGrow: 1, flexBasis: 180 },
  button: { flexGrow: 1 },
  recipient: { gap: spacing.snug },
  person: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  // From edge to edge.
  handshakes: { marginHorizontal: -spacing.gutter },
});
