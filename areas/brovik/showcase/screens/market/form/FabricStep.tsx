/*
 * Lets the seller pick a fabric from the library or enter one by name. The form holds the search
 * text and the chosen fabric apart, so typing only narrows the list and the selected fabric stays
 * until another is pressed. A pick from the list stores the name with its id and copies the name
 * into the search field; a custom fabric stores the typed name with an empty id.
 */
import { Button } from '@/ui/Button';
import { Facts } from '@/ui/records/Facts';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { isCustomFabric, matchingFabrics } from '../../../../garments/library';
import { useLibrary } from '../../../../garments/screens/useLibrary';
import { Section } from '../../../../workspace/screens/Section';
import { useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { changeListing } from '../../../listings/listingForm';
import { NameList } from './NameList';
import { useListingForm } from './useListingForm';

export function FabricStep() {
  const workspace = useWorkspace();
  const { fabric, fabricSearch } = useListingForm();
  const { entries: fabrics, notice } = useLibrary('fabrics');
  // The search gets the text as typed; an empty result leaves the list out altogether.
  const found = matchingFabrics(fabrics, fabricSearch);
  // Trimmed for the comparison and for the custom name, while the field keeps its spaces so that
  // several words can be typed. "Lace " offers "Lace". Once that is added, typed equals fabric and
  // the button goes away.
  const typed = fabricSearch.trim();
  return (
    <Section
      title="Fabric"
      note="Search existing fabric records by name. If the fabric is not listed, the T/B may add a custom fabric name."
    >
      <SearchField
        value={fabricSearch}
        placeholder="Search fabrics..."
        onChangeText={(text) => changeListing(workspace, { fabricSearch: text })}
      />
      {notice !== '' && (
        <Text variant="note" color="mutedText">
          {notice}
        </Text>
      )}
      {fabric !== '' && <Facts facts={[{ label: 'Selected Fabric', value: fabric }]} />}
      {typed !== fabric && isCustomFabric(fabrics, typed) && (
        <Button
          compact
          kind="quiet"
          icon="add"
          label={`Add “${typed}” as custom fabric`}
          onPress={() => changeListing(workspace, { fabric: typed, fabricId: '' })}
        />
      )}
      {found.length > 0 && (
        <NameList
          names={found}
          chosen={fabric}
          onChoose={({ id, name }) =>
            changeListing(workspace, { fabric: name, fabricId: id, fabricSearch: name })
          }
        />
      )}
    </Section>
  );
}
