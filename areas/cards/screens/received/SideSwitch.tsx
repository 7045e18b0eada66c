/*
 * Draws the Front and Back choice as a controlled switch: the parent owns the side, and a press
 * just reports through onChange.
 */
import type { CardSide } from '@/contract/cards/document';
import { Segments } from '@/ui/Segments';

interface SideSwitchProps {
  side: CardSide;
  onChange: (side: CardSide) => void;
}

export const SideSwitch = ({ side, onChange }: SideSwitchProps) => (
  <Segments
    selected={side}
    onSelect={onChange}
    segments={[
      { value: 'front', label: 'Front' },
      { value: 'back', label: 'Back' },
    ]}
  />
);
