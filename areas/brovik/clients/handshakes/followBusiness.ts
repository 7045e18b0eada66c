/*
 * Lets a client follow the business they have found, or stop following one after a question.
 * Following leads straight on to a service request for that business, and the list of tailors is
 * reloaded afterwards. Unfollowing edits the list in place instead of reloading it.
 */
import {
  type FollowedBusiness,
  followTailor,
  unfollowBusiness,
} from '../../records/people/following';
import { workspaceAlert } from '../../workspace/alerts';
import type { Workspace } from '../../workspace/workspace.types';
import { findTailor, foundTailorRecord, requestFromFound } from './findTailor';
import { reloadTailors, tailors } from './tailors';

export async function followBusiness(workspace: Workspace): Promise<void> {
  const found = foundTailorRecord(workspace);
  if (!found) {
    const message = 'Search and load a tailor before following.';
    workspaceAlert(workspace, 'warning', 'No Tailor Found', message);
    return;
  }
  try {
    await followTailor(workspace.me, found);
  } catch (error) {
    console.warn('[Brovik] business not followed', error);
    const message = 'Could not follow this business now.';
    workspaceAlert(workspace, 'error', 'Follow Failed', message);
    return;
  }
  findTailor.change(workspace, {
    findTailorStatus: 'Business followed. You can now request service.',
  });
  // Fixes the request's tailor and opens the tab before the reload, so the client doesn't wait for
  // the lists.
  requestFromFound(workspace);
  await reloadTailors(workspace);
}

/**
 * Only asks. The removal runs when "Yes" is pressed, and "No" has no handler.
 */
export function confirmUnfollowBusiness(workspace: Workspace, followed: FollowedBusiness): void {
  async function unfollow() {
    try {
      await unfollowBusiness(followed.id);
      // Reached only if the removal succeeded, so after a failure the business stays in the list.
      // The filter works on the current list, which may have changed since the question was shown.
      tailors.change(workspace, ({ followedBusinesses }) => ({
        followedBusinesses: followedBusinesses.filter(({ id }) => id !== followed.id),
      }));
    } catch (error) {
      console.warn('[Brovik] business still followed', error);
      const message = 'Could not remove this business now.';
      workspaceAlert(workspace, 'error', 'Remove Following', message);
    }
  }
  const name = followed.businessName || 'this business';
  const message = `Remove ${name} from your Following list?`;
  workspaceAlert(workspace, 'info', 'Remove Following', message, [
    { text: 'No', style: 'cancel' },
    { text: 'Yes', style: 'destructive', onPress: () => void unfollow() },
  ]);
}
