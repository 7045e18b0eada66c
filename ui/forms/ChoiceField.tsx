import { useState } from 'react';

import type { IconName } from '../Icon';
import { Sheet } from '../Sheet';
import { Choices } from './Choices';
import { FieldButton } from './FieldButton';

interface ChoiceFieldProps<Value> {
  label: string;
  placeholder?: string;
  choices: readonly { value: Value; label: string; note?: string }[];
  chosen: Value | null | undefined;
  onChoose: (value: Value) => void;
  icon?: IconName;
  /** Shows the note of the answer too, where the answer alone doesn't tell it from others. */
  showsNote?: boolean;
  error?: string;
}

/** A field for one of many answers, which show in a sheet. */
export function ChoiceField<Value extends string | number>({
  choices,
  chosen,
  onChoose,
  showsNote = false,
  ...field
}: ChoiceFieldProps<Value>) {
  const [isOpen, setOpen] = useState(false);
  const answer = choices.find(({ value }) => value === chosen);
  return (
    <>
      <FieldButton
        {...field}
        value={answer?.label ?? ''}
        note={showsNote ? answer?.note : undefined}
        onPress={() => setOpen(true)}
      />
      <Sheet visible={isOpen} title={field.label} onClose={() => setOpen(false)}>
        <Choices
          choices={choices}
          chosen={chosen}
          onChoose={(value) => {
            setOpen(false);
            onChoose(value);
          }}
        />
      </Sheet>
    </>
  );
}
