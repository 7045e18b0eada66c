import { useAppStore } from '@/store/appStore';
import { Avatar, type Presence } from '@/ui/Avatar';
import type { Colors } from '@/ui/theme';

export interface PersonAvatarProps {
  name: string;
  /** The person's id: it finds the newest picture, and gives the disc its colour. */
  uid: string;
  /** What shows until a newer picture is known. */
  avatar?: string;
  size?: number;
  presence?: Presence;
  behind?: keyof Colors;
}

/** A person's picture as it was last heard of, wherever that was. */
export function PersonAvatar({ name, uid, avatar, ...others }: PersonAvatarProps) {
  const newest = useAppStore((state) => state.profileIdentityById[uid]?.avatar);
  return <Avatar name={name} seed={uid || name} uri={newest || avatar} {...others} />;
}
