/*
 * Shows the person's portrait, name and phone number, and where the review of a submitted portrait
 * stands. The signed-in user comes from the app's store, while the name being typed and the review
 * come from the store of the open Settings. That typed name also decides what is drawn: null shows
 * the name with a pencil, and a string shows the field for changing it. Choosing a portrait,
 * saving the name and refreshing the review are handed to functions that get the whole page.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { inWords } from '@/base/inWords';
import { groupNumber } from '@/base/phoneCountries';
import { useAppStore } from '@/store/appStore';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { saveName } from '../../profile/ownIdentity';
import { chooseQuorelPortrait, refreshPortraitReview } from '../../profile/portrait';
import { useIsBusy, useSettings } from '../shell/useSettings';

/** Who the person is to others. */
export function ProfileCard() {
  const page = useSettings();
  const colors = useColors();
  // Null means that the name isn't being changed. An empty string is a name that is being typed,
  // so the test has to be against null: with a test for falsiness, the field would vanish as soon
  // as its last letter is deleted.
  const { typedName, portraitReview } = useStore(page.store);
  const isBusy = useIsBusy();
  // It can be null, so each use has a fallback. The heading uses `||`, which also replaces an
  // empty name, but the pencil uses `??` and an empty string, so that the words "Without a name"
  // never land in the field as if they were typed.
  const user = useAppStore((state) => state.user);
  return (
    <Card style={styles.card}>
      <Touchable
        feedback="fade"
        accessibilityLabel="Submit professional profile portrait for Ridaviv Ozozaz approval"
        disabled={isBusy}
        onPress={() => chooseQuorelPortrait(page)}
        style={styles.portrait}
      >
        <Avatar name={user?.name ?? ''} uri={user?.avatar} seed={user?.ovUserId} size={88} />
        <View
          style={[styles.camera, { backgroundColor: colors.accent, borderColor: colors.surface }]}
        >
          <Icon name="camera" size={16} color="onAccent" />
        </View>
      </Touchable>
      {typedName === null ? (
        <View style={styles.name}>
          <Text variant="heading" style={styles.nameText}>
            {user?.name || 'Without a name'}
          </Text>
          <IconButton
            icon="pencil"
            label="Change name"
            size={18}
            onPress={() => page.store.setState({ typedName: user?.name ?? '' })}
          />
        </View>
      ) : (
        <NameField typed={typedName} />
      )}
      <Text color="mutedText">{groupNumber(user?.phone ?? '')}</Text>
      <Text variant="caption" color="mutedText" style={styles.centred}>
        Profile portraits require Ridaviv Ozozaz approval before publication.
      </Text>
      {portraitReview && (
        <View style={[styles.review, { backgroundColor: colors.raised }]}>
          <Text variant="label" style={styles.centred}>
            Portrait review: {inWords(portraitReview.status).toUpperCase()}
          </Text>
          {Boolean(portraitReview.review_reason) && (
            <Text variant="note" color="softText" style={styles.centred}>
              Review message: {portraitReview.review_reason}
            </Text>
          )}
        </View>
      )}
      <RefreshLink />
    </Card>
  );
}

/**
 * The text lives in the page's store, not here: each keystroke sets `typedName`, which comes back
 * as `typed`. The draft therefore outlasts this component and is still there when the person goes
 * to another section and returns while Settings stays open.
 */
function NameField({ typed }: { typed: string }) {
  const page = useSettings();
  const isBusy = useIsBusy();
  // Shared by the keyboard's submit key and the button. It closes over the `typed` of the latest
  // render, so it saves what the field shows at that moment.
  const save = () => void saveName(page, typed);
  return (
    <View style={styles.field}>
      <TextField
        autoFocus
        hidesLabel
        label="Name"
        autoComplete="name"
        maxLength={200}
        value={typed}
        onChangeText={(typedName) => page.store.setState({ typedName })}
        onSubmitEditing={save}
      />
      <Button compact label="Save name" icon="checkmark" busy={isBusy} onPress={save} />
    </View>
  );
}

function RefreshLink() {
  const page = useSettings();
  // This has its own busy state and failure message, so the link shows itself busy by this task
  // and not by `useIsBusy`, as the rest of the card does.
  const { isBusy, run } = useTask('The review could not be loaded.');
  return (
    <Button
      compact
      kind="link"
      label="Refresh portrait review status"
      busy={isBusy}
      onPress={() => void run(() => refreshPortraitReview(page))}
    />
  );
}

/**
 * The camera's badge is a circle because its radius of 16 is half of its 32; change them together.
 * Its offsets of -4 let it stick out over the corner of the portrait.
 */
const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: spacing.tiny },
  portrait: { marginBottom: spacing.tiny, borderRadius: radii.round },
  camera: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    alignItems: 'center',
    justifyContent: 'center',
    width: 32,
    height: 32,
    borderWidth: 2,
    borderRadius: 16,
  },
  // As wide as the pencil, so that the name itself is in the middle.
  name: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%', paddingLeft: 44 },
  nameText: { flexShrink: 1, minWidth: 0, textAlign: 'center' },
  field: { alignSelf: 'stretch', gap: spacing.small, marginVertical: spacing.small },
  centred: { textAlign: 'center' },
  review: {
    alignSelf: 'stretch',
    gap: spacing.tiny,
    marginTop: spacing.small,
    padding: spacing.snug,
    borderRadius: radii.medium,
  },
});
