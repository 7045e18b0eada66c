/*
 * Shows the group's photo, name, type, member count and the person's own role, and lets managers
 * change the photo and the name. Values come from the loaded group info, with fallbacks for the
 * time before it is there. Photo and Name each ask for the role themselves: a manager's changes go
 * to saveGroupPhoto and saveGroupName, while others can just view the photo. Changing and removing
 * the photo share one task, and renaming is left to a TextEditor that takes the place of the name.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inTitle } from '@/base/inWords';
import { sharedPicture } from '@/server/storageDownloads';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { pickGroupPhoto } from '../../groupPicture';
import { saveGroupName, saveGroupPhoto } from '../../info/editing';
import { isManager, memberCount } from '../../openGroup';
import { useGroup, useOpenGroup } from './groupContext';
import { TextEditor } from './TextEditor';

/** What the chat showed before the group was loaded. */
export interface KnownGroup {
  name: string;
  avatar?: string | null;
}

/** Opens the group's photo on the whole screen. */
export type ViewPhoto = (address: string, title: string) => void;

interface IdentityProps {
  known: KnownGroup;
  onViewPhoto: ViewPhoto;
}

/** The group's picture and name, which managers can change. */
export function Identity({ known, onViewPhoto }: IdentityProps) {
  const info = useGroup((state) => state.groupInfo);
  const count = useGroup(memberCount);
  // An empty loaded name falls back to the known one. The photo below follows another rule: as
  // soon as info is there its group_image_url counts, even when it is null, so a photo that was
  // removed is not replaced by the older known.avatar.
  const name = info?.group_name || known.name;
  return (
    <View style={styles.identity}>
      <Photo
        name={name}
        address={sharedPicture(info ? info.group_image_url : known.avatar)}
        onView={onViewPhoto}
      />
      <Name name={name} />
      <Text variant="note" color="mutedText">
        {inTitle(info?.group_type || 'group')}
      </Text>
      <View style={styles.badges}>
        <Badge label={`${count} ${count === 1 ? 'member' : 'members'}`} />
        <Badge tone="accent" label={`You: ${inTitle(info?.caller_group_role || 'member')}`} />
      </View>
    </View>
  );
}

interface PhotoProps {
  name: string;
  /**
   * An empty string means there is no photo. The button labels, the caption and the Remove button
   * depend on it.
   */
  address: string;
  onView: ViewPhoto;
}

/**
 * The picture with a small mark in its corner, and below it the manager's buttons or a caption for
 * others. Picking, saving and removing run through the same task, so while one of them is under
 * way the picture and both buttons are disabled, and a problem with any of them appears in the
 * same line at the bottom.
 */
function Photo({ name, address, onView }: PhotoProps) {
  const colors = useColors();
  const group = useOpenGroup();
  const canChange = useGroup(isManager);
  // This message is for adding or changing a photo. Removing one passes its own `failure` text to
  // run.
  const { problem, isBusy, run } = useTask('Could not update the group photo.');

  const change = () =>
    run(async () => {
      // Picking is inside the task too, so isBusy already holds while the person is choosing and a
      // second press can't open another picker.
      const picked = await pickGroupPhoto();
      // Nothing picked means nothing saved: the task simply ends and the photo stays as it was.
      // Removal is a separate call that passes null in place of an address.
      if (picked) await saveGroupPhoto(group, picked.uri);
    });
  // For a manager a press means changing the photo, whether or not there is one, so viewing is for
  // the others. They see the photo if there is an address, under a title such as "Chess photo" for
  // a group named Chess, or "Group photo" if the name is empty. Without an address an alert tells
  // them who can add one.
  function press() {
    if (canChange) void change();
    else if (address) onView(address, name ? `${name} photo` : 'Group photo');
    else {
      brovikAlertAlert(
        'Group photo',
        'This group does not have a profile picture yet. Only the Group Owner or an Administrator can add or change it.',
      );
    }
  }
  return (
    <>
      <Touchable
        accessibilityLabel={canChange ? 'Change the group photo' : 'View the group photo'}
        disabled={isBusy}
        feedback="fade"
        onPress={press}
        style={styles.photo}
      >
        <Avatar name={name} seed={group.conversationId} uri={address} size={96} />
        <View style={[styles.corner, { backgroundColor: colors.raised }]}>
          {isBusy ? (
            <Spinner size={16} />
          ) : (
            <Icon name={canChange ? 'camera' : 'image-outline'} size={16} color="accent" />
          )}
        </View>
      </Touchable>
      {canChange ? (
        <View style={styles.photoActions}>
          <Button
            compact
            kind="link"
            label={address ? 'Change group photo' : 'Add group photo'}
            disabled={isBusy}
            onPress={() => void change()}
          />
          {address !== '' && (
            <Button
              compact
              kind="link"
              label="Remove"
              accessibilityLabel="Remove the group photo"
              disabled={isBusy}
              onPress={() =>
                void run(() => saveGroupPhoto(group, null), {
                  failure: 'Could not remove the group photo.',
                })
              }
            />
          )}
        </View>
      ) : (
        <Text variant="caption" color="mutedText">
          {address ? 'Tap photo to view' : 'Group photo · Owner/Admin can add one'}
        </Text>
      )}
      {problem !== '' && (
        <Text variant="caption" color="dangerText" accessibilityLiveRegion="polite">
          {problem}
        </Text>
      )}
    </>
  );
}

/**
 * Switches between the name and an editor in the same place. The editor is mounted anew each time,
 * so it begins with the name shown at that moment and an abandoned draft is not carried over.
 */
function Name({ name }: { name: string }) {
  const group = useOpenGroup();
  const canChange = useGroup(isManager);
  const [isEditing, setEditing] = useState(false);
  // The hooks stay above this early return, because React needs the same hooks in the same order
  // on every render.
  if (isEditing) {
    return (
      <TextEditor
        label="Group name"
        placeholder="Group name"
        initial={name}
        maxLength={80}
        saveLabel="Save Name"
        failure="Could not rename this group."
        onSave={(text) => saveGroupName(group, text)}
        onClose={() => setEditing(false)}
      />
    );
  }
  return (
    <View style={styles.name}>
      <Text variant="title" style={styles.centred}>
        {name}
      </Text>
      {canChange && (
        <IconButton
          icon="create-outline"
          label="Rename the group"
          size={20}
          onPress={() => setEditing(true)}
        />
      )}
    </View>
  );
}

/**
 * `corner` lies over the lower right of the picture without taking up room in the layout. `name`
 * is at least 44 high, with or without the rename button, and `centred` may shrink, so a long name
 * wraps instead of pushing that button out of the row.
 */
const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: spacing.tiny, paddingBottom: spacing.small },
  photo: { borderRadius: radii.round },
  corner: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    alignItems: 'center',
    justifyContent: 'center',
    width: 30,
    height: 30,
    borderRadius: radii.round,
  },
  photoActions: { flexDirection: 'row' },
  name: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  centred: { flexShrink: 1, textAlign: 'center' },
  badges: { flexDirection: 'row', gap: spacing.small, marginTop: spacing.small },
});
