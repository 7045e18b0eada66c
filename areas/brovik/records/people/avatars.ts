/*
 * Lays current profile pictures over a list of records: it gathers the people behind the items,
 * asks for their identities in one call, and merges what the caller's `fieldsFor` makes of each
 * picture into a copy of the item.
 */
import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { firstText } from '@/base/fields';

/** Shows people with the picture that they have now. Without an answer the stored ones stay. */
export async function withAvatars<Item extends object>(
  items: Item[],
  personOf: (item: Item) => string,
  fieldsFor: (avatar: string) => Partial<Item>,
): Promise<Item[]> {
  // Several items may be about one person and some about nobody, so [' a', 'a', ''] asks for ['a']
  // only.
  const people = [...new Set(items.map((item) => personOf(item).trim()))].filter(Boolean);
  if (!people.length) return items;
  try {
    const identities = await getProfileIdentityMetadata(people);
    const avatars = new Map(
      identities.map((identity) => [
        firstText({ ...identity }, 'ovUserId', 'uid', 'id'),
        firstText({ ...identity }, 'avatar', 'photo_url'),
      ]),
    );
    return items.map((item) => {
      const avatar = avatars.get(personOf(item).trim());
      return avatar ? { ...item, ...fieldsFor(avatar) } : item;
    });
  } catch (error) {
    console.warn('[Brovik] profile avatar hydration failed', error);
    return items;
  }
}
