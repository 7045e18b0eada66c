import { sharedPicture } from '@/server/storageDownloads';
import { useAppStore } from '@/store/appStore';
import { Avatar, type Presence } from '@/ui/Avatar';
import type { Colors } from '@/ui/theme';

export interface PersonAvatarProps {
  name: string;
  /** The person's id, for the latest picture and the fallback's colour. */
  uid: string;
  /** Shown until a newer picture is known. */
  avatar?: string;
  size?: number;
  presence?: Presence;
  behind?: keyof Colors;
}

/** Shows the latest picture that any part of the app has loaded. */
export function PersonAvatar({ name, uid, avatar, ...others }: PersonAvatarProps) {
  const newest = useAppStore((state) => state.profileIdentityById[uid]?.avatar);
  return (
    <Avatar name={name} seed={uid || name} uri={sharedPicture(newest || avatar)} {...others} />
  );
}
