/*
 * Saves a group's name, purpose or picture on the server and then loads the group again, so that
 * the store shows what was saved.
 */
import { uploadGroupPicture } from '../groupPicture';
import { updateGroupImage, updateGroupName, updateGroupPurpose } from '../groupService';
import type { OpenGroup } from '../openGroup';
import { loadGroupInfo } from './loadGroupInfo';

// All of these reject with words for the person.

export async function saveGroupName(group: OpenGroup, typed: string): Promise<void> {
  const name = typed.trim();
  // Measured without the outer spaces: " a " has length 1 and is refused, while 2 and 80 are still
  // allowed.
  if (name.length < 2 || name.length > 80) {
    throw new Error('Group name must be between 2 and 80 characters.');
  }
  await updateGroupName(group.conversationId, name);
  await loadGroupInfo(group);
}

/** An empty text removes the purpose. */
export async function saveGroupPurpose(group: OpenGroup, typed: string): Promise<void> {
  await updateGroupPurpose(group.conversationId, typed.trim());
  await loadGroupInfo(group);
}

/** Null removes the picture. */
export async function saveGroupPhoto(group: OpenGroup, uri: string | null): Promise<void> {
  const { conversationId } = group;
  // The upload comes first because the group stores its result. Null skips it and is passed on.
  const address = uri && (await uploadGroupPicture(conversationId, uri));
  await updateGroupImage(conversationId, address);
  await loadGroupInfo(group);
}
