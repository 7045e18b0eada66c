import type { Fields } from '@/base/fields';
import { fieldsEach, filled, mapFields, type RecordOf } from '../mapping/choices';

const garment = {
  ...fieldsEach('title garmentType businessName shopId sizeNote material globalFabricId', (name) =>
    filled(name).or(''),
  ),
  askingPrice: filled('askingPrice').number(),
};

/** A garment of the market as its seller offered it when somebody asked for it. */
type AskedGarment = RecordOf<typeof garment>;

/** What else the snapshot says stays in it. */
export const askedGarmentOf = (snapshot: Fields): AskedGarment => ({
  ...snapshot,
  ...mapFields(garment, snapshot),
});
