/*
 * Collects the name and an optional referral code during registration. The fields write straight
 * to the sign-in store, and handleProfile gets just the signIn object, so the values reach it by
 * way of that store. The submit key leads from field to field through refs, while the portrait
 * part is for information and has no press handler.
 */
import { useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing, useColors } from '@/ui/theme';
import { handleProfile } from '../../signIn/keySteps';
import { goBack, type SignIn } from '../../signIn/signIn';
import { BackLink, ErrorLine, StepHeading, useWork } from './stepPieces';

export function ProfileStep({ signIn }: { signIn: SignIn }) {
  const colors = useColors();
  // The message is one error for the whole form, shown above the button and not at a field.
  const { firstName, middleName, lastName, referralCode, message } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  // Targets for the submit key: first name to middle name, then last name, then referral code. The
  // first field needs no ref, as autoFocus covers it. The name fields use submitBehavior "submit",
  // which doesn't blur, so the keyboard stays up while the focus moves. In the referral field, the
  // submit key doesn't send the form; that takes the button.
  const middleField = useRef<TextInput>(null);
  const lastField = useRef<TextInput>(null);
  const referralField = useRef<TextInput>(null);
  // Makes the handler for one field. change('lastName') called with "Li" sets { lastName: 'Li',
  // message: '' }: the store merges this, so the other names stay, and an old error disappears
  // with the next edit.
  const change =
    (name: 'firstName' | 'middleName' | 'lastName' | 'referralCode') => (text: string) =>
      signIn.store.setState({ [name]: text, message: '' });
  return (
    <>
      <StepHeading title="Set up your profile" line="Your identity on the Orvanta network" />
      <View style={styles.portrait}>
        <View
          accessible
          accessibilityRole="image"
          accessibilityLabel="Your profile portrait can be submitted for Ridaviv Ozozaz approval after sign-in"
          style={[styles.avatar, { backgroundColor: colors.raised }]}
        >
          <Icon name="person" size={30} color="mutedText" />
        </View>
        <Text variant="note" color="softText" style={styles.fill}>
          Your avatar remains neutral until a portrait is approved by Ridaviv Ozozaz.
        </Text>
      </View>
      <Text variant="caption" color="mutedText">
        After registration, open Settings → Profile to submit a face-and-shoulders portrait for
        review.
      </Text>
      <SectionLabel style={styles.section}>LEGAL FULL NAME *</SectionLabel>
      <TextField
        autoFocus
        label="First name"
        autoCapitalize="words"
        autoComplete="given-name"
        returnKeyType="next"
        submitBehavior="submit"
        value={firstName}
        onChangeText={change('firstName')}
        onSubmitEditing={() => middleField.current?.focus()}
      />
      <TextField
        ref={middleField}
        label="Middle name (optional)"
        autoCapitalize="words"
        autoComplete="additional-name"
        returnKeyType="next"
        submitBehavior="submit"
        value={middleName}
        onChangeText={change('middleName')}
        onSubmitEditing={() => lastField.current?.focus()}
      />
      <TextField
        ref={lastField}
        label="Last name"
        autoCapitalize="words"
        autoComplete="family-name"
        returnKeyType="next"
        submitBehavior="submit"
        value={lastName}
        onChangeText={change('lastName')}
        onSubmitEditing={() => referralField.current?.focus()}
      />
      <Text variant="caption" color="mutedText">
        Use your legal name exactly as it appears on your government ID
      </Text>
      <TextField
        ref={referralField}
        label="INVITER REFERRAL CODE (optional but encouraged)"
        left={<Icon name="gift-outline" size={20} color="mutedText" />}
        placeholder="e.g. ABCD-A1B2C3"
        autoCapitalize="characters"
        autoCorrect={false}
        returnKeyType="done"
        value={referralCode}
        onChangeText={change('referralCode')}
      />
      <Text variant="caption" color="mutedText">
        Enter the inviter’s code · Leave blank to use the Orvanta default referral source
      </Text>
      <ErrorLine message={message} />
      <Button
        label="✓ Complete setup"
        busy={isBusy('main')}
        onPress={() => handleProfile(signIn)}
      />
      <BackLink label="← Back to phone number" onPress={() => goBack(signIn, 'phone')} />
    </>
  );
}

/**
 * A radius of 32 is half of 64, which makes the avatar a circle; change the three numbers
 * together. The text beside it has flex 1 so that it wraps in the remaining width.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  portrait: { flexDirection: 'row', alignItems: 'center', gap: spacing.medium },
  avatar: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 64,
    height: 64,
    borderRadius: 32,
  },
  section: { marginTop: spacing.small },
});
