/*
 * Maps the one open panel to its sheet. Since `open` holds a single value, two sheets can't be
 * visible at once, and MoreActions moves to another panel by calling the same `onOpen`.
 */
import { useState } from 'react';

import { Sheet } from '@/ui/Sheet';
import { AddPerson } from './panels/AddPerson';
import { AudioRoutes } from './panels/AudioRoutes';
import { CallInformation } from './panels/CallInformation';
import { Keypad } from './panels/Keypad';
import { type CallPanel, MoreActions } from './panels/MoreActions';

interface CallPanelsProps {
  /**
   * Null means that no sheet is visible.
   */
  open: CallPanel | null;
  onOpen: (panel: CallPanel | null) => void;
}

/** The sheets of a call. */
export function CallPanels({ open, onOpen }: CallPanelsProps) {
  // Kept here and not in the keypad, so the digits outlast a closed sheet.
  const [digits, setDigits] = useState('');
  // Number hiding starts switched on, and a change holds until CallPanels unmounts.
  const [hidesNumber, setHidesNumber] = useState(true);
  const close = () => onOpen(null);
  return (
    <>
      <Sheet visible={open === 'more'} title="More" onClose={close}>
        <MoreActions onOpen={onOpen} />
      </Sheet>
      <Sheet visible={open === 'people'} title="Add person" onClose={close}>
        <AddPerson hidesNumber={hidesNumber} onHideNumber={setHidesNumber} onClose={close} />
      </Sheet>
      <Sheet visible={open === 'audio'} title="Call audio" onClose={close}>
        <AudioRoutes onChosen={close} />
      </Sheet>
      <Sheet visible={open === 'keypad'} title="DTMF keypad" onClose={close}>
        <Keypad digits={digits} onDigits={setDigits} />
      </Sheet>
      <Sheet visible={open === 'information'} title="Call information" onClose={close}>
        <CallInformation />
      </Sheet>
    </>
  );
}
