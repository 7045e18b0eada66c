import { Banner } from '@/ui/Banner';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { subletDesk } from '../subletDesk';

/** What the last step has led to. */
export function StatusText() {
  const text = useSlice(subletDesk, (now) => now.subletStatusText);
  return text !== '' && <Banner kind="info" message={text} />;
}
