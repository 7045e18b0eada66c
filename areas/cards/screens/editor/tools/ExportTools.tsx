/*
 * Offers the card as a PNG or PDF, a duplicate of it, and its contact details as a vCard. Each
 * press hands the studio to a shared export or managing function, so no export state is kept here.
 */
import { exportCard, exportContact } from '../../../studio/exporting';
import { duplicate } from '../../../studio/managing';
import { BcgVCardPanel } from '../../BcgVCardPanel';
import { useIsBusy, useStudio } from '../../studioContext';
import { Disclosure, Tool, ToolGrid } from '../controls';

/** Files for other apps, and a copy to go on with. */
export function ExportTools() {
  const studio = useStudio();
  // One busy flag governs all of these controls, so a second export can't be started from here
  // while the studio reports itself busy.
  const disabled = useIsBusy();
  return (
    <>
      <ToolGrid>
        <Tool
          icon="image-outline"
          label="PNG"
          disabled={disabled}
          onPress={() => void exportCard(studio, 'png')}
        />
        <Tool
          icon="document-outline"
          label="PDF"
          disabled={disabled}
          onPress={() => void exportCard(studio, 'pdf')}
        />
        <Tool
          icon="copy-outline"
          label="Create variant"
          disabled={disabled}
          onPress={() => void duplicate(studio)}
        />
      </ToolGrid>
      <Disclosure icon="person-add-outline" label="Contact vCard">
        <BcgVCardPanel disabled={disabled} onExport={(text) => exportContact(studio, text)} />
      </Disclosure>
    </>
  );
}
