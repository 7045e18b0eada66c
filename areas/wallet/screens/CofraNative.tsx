import { Later } from '@/navigation/later/Later';

interface CofraNativeProps {
  /** Called when the user leaves the wallet. */
  onClose: () => void;
}

export const CofraNative = ({ onClose }: CofraNativeProps) => (
  <Later screen="CofraNative" onClose={onClose} />
);
