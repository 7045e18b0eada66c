/*
 * Lets the seller pick the name of a garment from the library. The library's records pass through
 * garmentNames, which filters them by the search text and leaves one per name, and the result goes
 * to NameList. A pick stores the name as the garment and also as the search text; typing alone
 * does not change the garment already chosen.
 */
import { compareTexts } from '@/base/compareTexts';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { SearchField } from '@/ui/SearchField';
import { garmentsNamed } from '../../../../garments/library';
import { useLibrary } from '../../../../garments/screens/useLibrary';
import type { BrovikGlobalGarment } from '../../../../records/work/garmentLibrary';
import { Section } from '../../../../workspace/screens/Section';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { changeListing } from '../../../listings/listingForm';
import { NameList } from './NameList';
import { useListingForm } from './useListingForm';

/**
 * The cut comes after the sorting, so of 200 matching names the first 80 by the alphabet remain
 * and a longer search text brings up the others. Where two records share a name, the Map keeps the
 * later one, whose aliases are then shown.
 */
const mostNames = 80;

/** Each name once, by the alphabet. */
const garmentNames = (garments: readonly BrovikGlobalGarment[], text: string) =>
  [...new Map(garmentsNamed(garments, text).map((each) => [each.name, each])).values()]
    .sort((one, other) => compareTexts(one.name, other.name))
    .slice(0, mostNames);

/**
 * The name also serves as the id of its row. That works because garmentNames has left each name
 * once, and the form stores no record id for a garment.
 */
export function GarmentStep() {
  const workspace = useWorkspace();
  const { garment, garmentSearch } = useListingForm();
  // Loading is tested first, then whether there are names. A failed load therefore shows its
  // message only when the list is empty; entries that are there in spite of it can still be
  // chosen.
  const { entries: garments, isLoading, hasFailed } = useLibrary('garments');
  const names = garmentNames(garments, garmentSearch);
  return (
    <Section
      title="Garment"
      note="Search existing garment records. Market uses names only; garment photographs are not shown here."
    >
      <SearchField
        value={garmentSearch}
        placeholder="Search garments..."
        onChangeText={(text) => changeListing(workspace, { garmentSearch: text })}
      />
      {isLoading ? (
        <LoadingState label="Loading Garment records..." />
      ) : names.length ? (
        <NameList
          names={names.map(({ name, aliases }) => ({ id: name, name, note: aliases.join(', ') }))}
          chosen={garment}
          onChoose={({ name }) => changeListing(workspace, { garment: name, garmentSearch: name })}
        />
      ) : (
        <EmptyState
          icon="shirt-outline"
          title={
            hasFailed
              ? 'Garment records could not be loaded. Try again with a connection.'
              : 'No matching garment exists in the Garment database.'
          }
        />
      )}
    </Section>
  );
}
