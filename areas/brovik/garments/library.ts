import { textOf } from '@/base/fields';
import { plainLetters } from '@/base/plainLetters';
import { sharedFileAddress } from '@/server/storageDownloads';
import {
  type BrovikGlobalFabric,
  type BrovikGlobalGarment,
  listGlobalFabrics,
  listGlobalGarments,
} from '../records/work/garmentLibrary';
import type { Wish } from '../records/work/wish';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';

/** What a form keeps of a garment from the library. */
export type PickedGarment = Pick<BrovikGlobalGarment, 'id' | 'name'> &
  Partial<Omit<BrovikGlobalGarment, 'id' | 'name'>>;

type WishedGarment = Pick<
  Wish,
  'garmentType' | 'globalGarmentId' | 'garmentImage' | 'garmentSnapshot'
>;

/** Null if the garment was only named. */
export const garmentOf = (wish: WishedGarment): PickedGarment | null =>
  wish.globalGarmentId
    ? {
        ...wish.garmentSnapshot,
        id: wish.globalGarmentId,
        name: textOf(wish.garmentSnapshot.name) || wish.garmentType || 'Garment',
        imageUri: wish.garmentImage,
      }
    : null;

/** What a form keeps of the choice. */
export const wishedGarment = (
  garmentType: string,
  garment: PickedGarment | null,
): WishedGarment => {
  if (!garment) {
    return { garmentType, globalGarmentId: null, garmentImage: null, garmentSnapshot: {} };
  }
  const { id, name, category = '', description = '' } = garment;
  const imageUri = sharedFileAddress(garment.imageUri ?? '');
  return {
    garmentType,
    globalGarmentId: id,
    garmentImage: imageUri,
    garmentSnapshot: { id, name: name || garmentType, category, imageUri, description },
  };
};

interface Library {
  garments: BrovikGlobalGarment[];
  fabrics: BrovikGlobalFabric[];
}

/** The garments and fabrics that everybody picks from. The phone keeps them for days without a network. */
export const library = slice<Library>('garmentLibrary', () => ({ garments: [], fabrics: [] }), [
  'garments',
  'fabrics',
]);

export const libraryLoaders = {
  garments: loader({
    what: 'garment library',
    inputs: () => [],
    load: () => listGlobalGarments(),
    take: (workspace, garments) => library.change(workspace, { garments }),
  }),
  fabrics: loader({
    what: 'fabric library',
    inputs: () => [],
    load: () => listGlobalFabrics(),
    take: (workspace, fabrics) => library.change(workspace, { fabrics }),
  }),
};

const contains = (words: readonly (string | null)[], search: string) =>
  plainLetters(words.filter(Boolean).join(' ')).includes(search);

/** All whose words contain the text, in the library's order. */
export function matchingGarments(
  garments: readonly BrovikGlobalGarment[],
  text: string,
): readonly BrovikGlobalGarment[] {
  const search = plainLetters(text.trim());
  if (!search) return garments;
  return garments.filter((garment) => {
    const { name, slug, category, description, gender, region, country, culture } = garment;
    const { aliases, countries, cultures, tags, searchTerms } = garment;
    const single = [name, slug, category, description, gender, region, country, culture];
    const listed = [aliases, countries, cultures, tags, searchTerms].flat();
    return contains([...single, ...listed], search);
  });
}

/** Those that are called so, by any of their names. */
export function garmentsNamed(
  garments: readonly BrovikGlobalGarment[],
  text: string,
): readonly BrovikGlobalGarment[] {
  const search = plainLetters(text.trim());
  return garments.filter(({ name, aliases }) => name && contains([name, ...aliases], search));
}

const mostFabrics = 80;

/** The first of those whose names contain the text. */
export function matchingFabrics(
  fabrics: readonly BrovikGlobalFabric[],
  text: string,
): readonly BrovikGlobalFabric[] {
  const search = plainLetters(text.trim());
  return fabrics
    .filter(({ name, slug, aliases, searchTerms }) =>
      contains([name, slug, ...aliases, ...searchTerms], search),
    )
    .slice(0, mostFabrics);
}

/** Whether the text names a fabric that the library doesn't have. */
export function isCustomFabric(fabrics: readonly BrovikGlobalFabric[], text: string): boolean {
  const wanted = text.trim().toLowerCase();
  const names = fabrics.flatMap(({ name, aliases }) => [name, ...aliases]);
  return wanted !== '' && !names.some((name) => name.toLowerCase() === wanted);
}
