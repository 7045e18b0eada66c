import { type Fields, firstText, textOf } from '@/base/fields';
import { sharedFileAddress } from '@/server/storageDownloads';
import {
  Choice,
  fieldsEach,
  filled,
  listIn,
  mapFields,
  objectIn,
  type RecordOf,
  sameNames,
} from '../mapping/choices';
import type { BrovikMeasurementEntry } from '../people/clients';
import type { MeasurementUnit } from '../people/measurements';

/*
 * What a client wishes for travels whole: from the form to the request, to the tailor's form, and into the
 * order. All of them have these fields, and hand them on with `wishOf`.
 */

const picture = (...names: string[]) =>
  filled<unknown>(...names).change((address) => sharedFileAddress(textOf(address)));

/** Pictures and videos of the style. Those that aren't on our server are left out. */
const references = (name: string, column: string) =>
  listIn(column, `.${name}`).change((list) =>
    list.flatMap((reference): Fields[] => {
      const url = sharedFileAddress(firstText(reference, 'url', 'uri'));
      return url ? [{ ...reference, url, uri: url }] : [];
    }),
  );

const unit = filled<MeasurementUnit>('measurement_unit', '.measurementUnit').change(
  (found): MeasurementUnit => found ?? 'cm',
);
const measured = listIn<BrovikMeasurementEntry>('measurements', '.measurements');

const lookPictures = ['image', 'fabricImage', 'designImage', 'bodyImage'];

const wish = {
  ...sameNames({
    ...{ garmentType: '', globalGarmentId: null, businessGarmentId: null },
    ...{ pieces: 1, embroidery: false, lining: false },
    ...{ fabricType: '', globalFabricId: '', fabricQty: '' },
    /** How it should fit, and anything else that the tailor should know. */
    ...{ tryonNote: '', clientNote: '' },
  }),
  garmentImage: filled('garment_image', '.garmentImage').change((address) =>
    sharedFileAddress(textOf(address)),
  ),
  garmentSnapshot: objectIn('garment_snapshot', '.garmentSnapshot')
    .or<Fields>({})
    .change(
      (garment): Fields =>
        garment.imageUri
          ? { ...garment, imageUri: sharedFileAddress(textOf(garment.imageUri)) }
          : garment,
    ),
  fabricSource: filled('fabric_source', '.fabricSource').change((source) =>
    source === 'tailor' ? 'tailor' : 'client',
  ),
  fabricImage: picture('fabric_image', 'fabric_photo', '.fabricImage'),
  styleImage: picture('style_image', '.styleImage'),
  ...fieldsEach('styleReferences styleReferenceSnapshot', references),
  /** Each with its unit. */
  measurements: new Choice(
    (row, extras) =>
      measured
        .find(row, extras)
        .map((entry): BrovikMeasurementEntry => ({ unit: unit.find(row, extras), ...entry })),
    'measurements',
  ),
  measurementUnit: unit,
  /** The look that it was made of. */
  selectedCatalogItem: objectIn('.selectedCatalogItem').change(
    (look): Fields | null =>
      look && {
        ...look,
        ...Object.fromEntries(
          lookPictures.map((name) => [name, sharedFileAddress(textOf(look[name]))]),
        ),
      },
  ),
};

export type Wish = RecordOf<typeof wish>;

/** For the records that have one. */
export const wishFields = wish;

const names = Object.keys(wish) as (keyof Wish)[];

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : value);

/** Without the spaces that people type around their words. */
export const wishOf = (record: Wish): Wish =>
  Object.fromEntries(names.map((name) => [name, trimmed(record[name])])) as Wish;

export const noWish: Wish = mapFields(wish, {});
