/*
 * Shows a card with the originating and the receiving business of a sublet. Each Party draws at
 * once with what the sublet knows, then fetches the profile and puts the business's name in place.
 * The uid is also the key, so another business gets a fresh Party and not the former one's name.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { getBusinessProfile } from '../../records/people/businessProfiles';
import type { BrovikSublet } from '../../records/work/sublets';

/** The two businesses of a sublet. */
export const Parties = ({ sublet }: { sublet: BrovikSublet }) => (
  <Card style={styles.card}>
    <Text variant="heading">T/B Parties</Text>
    <Party
      key={sublet.originBusinessUid}
      uid={sublet.originBusinessUid}
      shopId={sublet.originShopId}
      role="Originating T/B"
    />
    <Party
      key={sublet.receivingBusinessUid}
      uid={sublet.receivingBusinessUid}
      shopId={sublet.receivingShopId}
      role="Receiving T/B"
    />
  </Card>
);

interface PartyProps {
  uid: string;
  shopId: string;
  role: string;
}

function Party({ uid, shopId, role }: PartyProps) {
  // Stays empty while the profile loads, and also when there is none or the call fails. The shop
  // id stands in for it, and the role if that is empty too.
  const [name, setName] = useState('');
  useEffect(() => {
    // Turned off by the cleanup, so an answer that comes after the uid has changed or the card has
    // gone sets no name.
    let isOpen = true;
    getBusinessProfile(uid).then(
      (profile) => isOpen && profile && setName(profile.businessName),
      (error) => console.warn('[Brovik] business not loaded', error),
    );
    return () => {
      isOpen = false;
    };
  }, [uid]);
  return (
    <View accessible>
      <Text variant="overline" color="mutedText">
        {role}
      </Text>
      <Text variant="strong">{name || shopId || role}</Text>
      <Text variant="note" color="mutedText">
        {shopId}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({ card: { gap: spacing.snug } });
