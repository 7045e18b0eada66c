/*
 * Draws a business card from a message's metadata, with a button that keeps the shop's id in an
 * inbox and then tells the user where to go on. Fields may be missing, so the name, category and
 * message text have words to fall back on, while empty facts are left out.
 */
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { fieldsOf, firstText } from '@/base/fields';
import { groupNumber } from '@/base/phoneCountries';
import { keptInbox } from '@/navigation/inbox';
import { sharedFileAddress } from '@/server/storageDownloads';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { CardBubble } from './CardBubble';

export const isBusinessCard = ({ type }: ChatMessage): boolean => type === 'brovik_business_card';

interface BusinessCardProps {
  message: ChatMessage;
  isOwn: boolean;
  ownColor: string;
}

/** The card of a tailoring business, which leads to it. */
export function BusinessCard({ message, isOwn, ownColor }: BusinessCardProps) {
  // The card is nested in the metadata under businessCard. Apart from the message's text, what is
  // shown is read from it.
  const card = fieldsOf(fieldsOf(message.metadata).businessCard);
  const name = firstText(card, 'businessName') || 'Tailor Business';
  const shopId = firstText(card, 'shopId', 'stableShopId');
  // A fact with an empty value is dropped, so no label stands there alone.
  const facts = [
    { label: 'Shop ID', value: shopId },
    { label: 'Phone', value: groupNumber(firstText(card, 'businessPhone', 'phone')) },
    { label: 'Address', value: firstText(card, 'businessAddress', 'address') },
  ].filter(({ value }) => value);
  // The press runs through this task, which keeps the button busy meanwhile and takes what the
  // function below throws.
  const opening = useTask('Could not prepare Find Tailor.', { alertTitle: 'Business Card' });

  async function openBrovikFindTailorFromCard() {
    // Thrown before anything is kept, so without an id neither the inbox nor the alert is reached.
    if (!shopId) throw new Error('This Business Card has no Shop ID.');
    // Awaited, as the alert says that the id is ready. If keeping it fails, the alert doesn't
    // appear.
    await keptInbox.leave('BROVIK_PENDING_FIND_TAILOR_SHOP_ID', shopId);
    brovikAlertAlert(
      'Business Card Saved',
      `Shop ID ${shopId} is ready. Open Brovik Manager as Individual / Client to Find Tailor.`,
    );
  }

  // Without a text the message gets a sentence made from the name; if that is missing too, it
  // reads "Tailor Business sent you a Business Card."
  return (
    <CardBubble isOwn={isOwn} ownColor={ownColor} source="BROVIK MANAGER · BUSINESS CARD">
      <View style={styles.head}>
        <Avatar name={name} uri={sharedFileAddress(firstText(card, 'businessLogoUri'))} size={48} />
        <View style={styles.words}>
          <Text variant="strong">{name}</Text>
          <Text variant="caption" color="bubbleNote">
            {firstText(card, 'businessCategory', 'category') || 'Fashion & Tailoring'}
          </Text>
        </View>
      </View>
      <Text variant="note">{message.text || `${name} sent you a Business Card.`}</Text>
      <Facts tight facts={facts} />
      <Button
        compact
        kind="outlined"
        label="Save · Follow · Request Service"
        busy={opening.isBusy}
        onPress={() => opening.run(openBrovikFindTailorFromCard)}
      />
    </CardBubble>
  );
}

/**
 * The words take the width that the picture leaves, so a long name wraps beside it.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
});
