/*
 * Draws the business card as clients are to see it, from the values the settings form holds at the
 * moment. It takes no props: one hook supplies the stored business with the unsaved edits laid
 * over it, so the card follows the typing on the page around it. The component only reads; it
 * changes no state.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { Avatar } from '@/ui/Avatar';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { getOrvantaPhoneCountryByKey } from '../../../records/people/phoneCountries';
import { normalizeBusinessPhoneLocal } from '../../business/phoneNumber';
import { useEditedBusiness } from './useEditedBusiness';

export function BusinessCardPreview() {
  const colors = useColors();
  const now = useEditedBusiness();
  // The same dial code goes into the normaliser and in front of its result, so both have to come
  // from the one country that is chosen in the form.
  const { dial } = getOrvantaPhoneCountryByKey(now.businessCountry);
  // With || an empty string takes the fallback too, which ?? would let through as a blank line.
  const category = now.businessCategory || 'Fashion & Tailoring';
  // The icon name doubles as the React key of its line, so a further line needs an icon that isn't
  // in the list yet.
  const lines: [icon: IconName, text: string][] = [
    ['location-outline', now.businessAddress || 'Business address not set'],
    ['call-outline', groupNumber(dial + normalizeBusinessPhoneLocal(now.businessPhone, dial))],
    ['mail-outline', now.businessEmail || 'Business email not set'],
    ['pricetag-outline', category],
  ];
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Avatar name={now.businessName || 'Brovik Manager'} uri={now.logoUri} size={56} />
        <View style={styles.fill}>
          <Text variant="heading" numberOfLines={2}>
            {now.businessName || 'Your Tailor Shop'}
          </Text>
          <Text variant="note" color="mutedText">
            Tailoring Excellence
          </Text>
        </View>
      </View>
      {lines.map(([icon, text]) => (
        <View key={icon} style={styles.line}>
          <Icon name={icon} size={18} color="mutedText" />
          <Text variant="note" color="softText" style={styles.fill}>
            {text}
          </Text>
        </View>
      ))}
      <View style={[styles.foot, { borderColor: colors.border }]}>
        <View style={styles.fill}>
          <Text variant="overline" color="mutedText">
            Shop ID
          </Text>
          <Text variant="strong">{now.stableShopId || '—'}</Text>
          <Text variant="caption" color="mutedText">
            Trusted · Professional · Reliable
          </Text>
        </View>
        <Icon name="qr-code-outline" size={32} color="mutedText" />
      </View>
    </Card>
  );
}

/**
 * Made once when the module loads, where no hook can run. That is why the border colour, which
 * comes from useColors, is added while drawing.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.small },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  foot: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: spacing.tiny,
    paddingTop: spacing.snug,
    borderTopWidth: 1,
  },
});
