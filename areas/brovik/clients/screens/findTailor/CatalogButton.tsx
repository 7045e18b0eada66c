/*
 * Offers a tailor's catalog through whichever room provides a way to open it.
 */
import { Button } from '@/ui/Button';
import type { TailorIdentity } from '../../../records/people/tailorIdentity';
import { useRoomScreens } from '../../../workspace/screens/roomScreens';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';

/** Opens a tailor's finished works. */
export function CatalogButton({ tailor }: { tailor: TailorIdentity }) {
  const workspace = useWorkspace();
  // The first room with openTailorCatalog wins; if none has it, the button is left out instead of
  // doing nothing when pressed.
  const open = useRoomScreens().find((room) => room.openTailorCatalog)?.openTailorCatalog;
  if (!open) return null;
  return <Button compact kind="quiet" label="Catalog" onPress={() => open(workspace, tailor)} />;
}
