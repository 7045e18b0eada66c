/*
 * Shows a linked business from the details held in its own entry, and leads on to the sublet work.
 * The page derives a name and a list of contact facts from that entry and draws them without
 * keeping state. It offers no editing or deleting, unlike the page of a client; its actions are
 * going back and opening the sublets.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { files } from '@/platform/storage/files';
import { Avatar } from '@/ui/Avatar';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { frame } from '../../../workspace/frame';
import { openTarget } from '../../../workspace/pendingTargets';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import type { BrovikColleagueEntry } from '../../book/colleagues';

/** A linked business, which describes itself. */
export function ColleagueDetail({ colleague }: { colleague: BrovikColleagueEntry }) {
  const workspace = useWorkspace();
  const { ownerName, shopId, businessPhone, businessEmail, businessAddress } = colleague;
  // The operators are || and not ??, so an empty business name also falls through to the full name
  // and then to the fixed words. The result serves the header, the avatar and the card alike.
  const name = colleague.businessName || colleague.fullName || 'Business Colleague';
  // Pairs without a value are dropped after the phone number is grouped. A business with a phone
  // and an address but no email gets two lines, Phone and then Address.
  const facts = [
    ['Phone', groupNumber(businessPhone)],
    ['Email', businessEmail],
    ['Address', businessAddress],
  ].filter(([, value]) => value);
  // This clears the open detail and leaves the active tab as it is, whereas closing a client's
  // page also switches to the dashboard.
  const close = () => frame.change(workspace, { clientDetail: null });
  const openSublets = () => openTarget(workspace, 'business_sublet');
  // The business's own logo comes first, and the image of the entry stands in when there is none.
  // The three badges are fixed, because PersonDetail sends just linked businesses here.
  return (
    <View style={styles.fill}>
      <ScreenHeader title={name} note="Registered T/B · Business Colleague" onBack={close} />
      <WorkspacePage>
        <Card style={styles.card}>
          <View style={styles.head}>
            <Avatar
              name={name}
              uri={colleague.businessLogoUri || files.sourceOf(colleague.image)}
              size={64}
            />
            <View style={styles.fill}>
              <Text variant="heading">{name}</Text>
              <Text variant="note" color="mutedText">
                {shopId || 'Registered T/B'}
              </Text>
              {ownerName !== '' && (
                <Text variant="note" color="mutedText">
                  Represented by {ownerName} · Owner
                </Text>
              )}
            </View>
          </View>
          <View style={styles.badges}>
            <Badge tone="accent" label="B2B CONNECTED" />
            <Badge label="BUSINESS COLLEAGUE" />
            <Badge label="SUBLET ENABLED" />
          </View>
          {facts.map(([label, value]) => (
            <Text key={label} variant="note" color="softText">
              {label}: {value}
            </Text>
          ))}
        </Card>
        <Card style={styles.card}>
          <CardTitle>Identity Authority</CardTitle>
          <Text variant="note" color="mutedText">
            This C/C entry is a live projection of the colleague’s existing registered Brovik
            Manager T/B profile. C/C does not create or own a duplicate business identity.
          </Text>
        </Card>
        <Button label="Open Sublet" onPress={openSublets} />
      </WorkspacePage>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { gap: spacing.small },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.medium },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});
