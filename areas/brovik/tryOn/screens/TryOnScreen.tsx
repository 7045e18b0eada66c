/*
 * Switches between the studio and the detail of one kept look, following the `selected` id in
 * `designs`. The shield is told which of the two is open.
 */
import { DoublePressShield } from '@/ui/DoublePressShield';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { designs } from '../designs';
import { DesignDetail } from './DesignDetail';
import { Studio } from './Studio';

/** Where clients see a fabric and a style on themselves. */
export function TryOnScreen() {
  // An id that matches no look gives undefined, which leads back to the studio.
  const design = useSlice(designs, ({ myDesigns, selected }) =>
    myDesigns.find(({ id }) => id === selected),
  );
  return (
    <>
      {design ? <DesignDetail design={design} /> : <Studio />}
      <DoublePressShield page={design?.id} />
    </>
  );
}
