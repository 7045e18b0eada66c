import { type Fields, firstText, textOf } from '@/base/fields';
import { sharedFileAddress } from '@/server/storageDownloads';
import {
  Choice,
  columnsEach,
  type FieldTable,
  fieldsEach,
  filled,
  given,
  listIn,
  mapFields,
  objectIn,
  type RecordOf,
} from '../mapping/choices';
import type { BrovikMeasurementEntry } from '../people/clients';
import type { MeasurementUnit } from '../people/measurements';

/*
 * What a client wishes for travels whole: from the form to the request, to the tailor's form, and into the
 * order. All of them have these fields, and hand them on with `wishOf`.
 */

const words = (name: string, column: string) => filled(column, `.${name}`, `.${column}`).or('');
const orNull = (name: string, column: string) => filled(column, `.${name}`, `.${column}`);
const picture = (...names: string[]) =>
  filled<unknown>(...names).change((address) => sharedFileAddress(textOf(address)));

/** Pictures and videos of the style. Those that aren't on our server are left out. */
const references = (...names: string[]) =>
  listIn(...names).change((list) =>
    list.flatMap((reference): Fields[] => {
      const url = sharedFileAddress(firstText(reference, 'url', 'uri'));
      return url ? [{ ...reference, url, uri: url }] : [];
    }),
  );

const unit = filled<MeasurementUnit>(
  'measurement_unit',
  '.measurementUnit',
  '.measurement_unit',
).change((found): MeasurementUnit => found ?? 'cm');
const measured = listIn<BrovikMeasurementEntry>('measurements', '.measurements');

const lookPictures = ['image', 'fabricImage', 'designImage', 'bodyImage'];

const wish = {
  garmentType: words('garmentType', 'garment_type'),
  ...fieldsEach('globalGarmentId businessGarmentId', orNull),
  garmentImage: orNull('garmentImage', 'garment_image').change((address) =>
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
  pieces: given('pieces', '.pieces').or(1).number(),
  ...fieldsEach('embroidery lining', (name) => given(name, `.${name}`).flag()),
  fabricSource: filled('fabric_source', '.fabricSource').change((source) =>
    source === 'tailor' ? 'tailor' : 'client',
  ),
  ...fieldsEach('fabricType globalFabricId fabricQty', words),
  fabricImage: picture('fabric_image', 'fabric_photo', '.fabricImage'),
  styleImage: picture('style_image', '.styleImage'),
  styleReferences: references('style_references', '.styleReferences'),
  styleReferenceSnapshot: references('style_reference_snapshot', '.styleReferenceSnapshot'),
  /** How it should fit, and anything else that the tailor should know. */
  ...fieldsEach('tryonNote clientNote', words),
  /** Each with its unit. */
  measurements: new Choice((row, copy) =>
    measured
      .find(row, copy)
      .map((entry): BrovikMeasurementEntry => ({ unit: unit.find(row, copy), ...entry })),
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

/** Its columns, but for the picture of the fabric, which each table calls otherwise. */
export const wishColumns: FieldTable = {
  garment_snapshot: objectIn('garmentSnapshot', 'garment_snapshot').or({}),
  pieces: filled('pieces').or(1).number(),
  fabric_source: filled('fabricSource', 'fabric_source').or('client'),
  ...columnsEach('embroidery lining', (name) => filled(name).flag()),
  ...columnsEach('measurements styleReferences styleReferenceSnapshot', (name) => listIn(name)),
  ...columnsEach(
    'garmentType globalGarmentId businessGarmentId garmentImage fabricType globalFabricId',
    filled,
  ),
  ...columnsEach('fabricQty styleImage tryonNote clientNote', filled),
};

const names = Object.keys(wish) as (keyof Wish)[];

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : value);

/** Without the spaces that people type around their words. */
export const wishOf = (record: Wish): Wish =>
  Object.fromEntries(names.map((name) => [name, trimmed(record[name])])) as Wish;

export const noWish: Wish = mapFields(wish, {});
