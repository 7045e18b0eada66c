import { useState } from 'react';

import { Sheet } from '../Sheet';
import { Choices } from './Choices';
import { FieldButton } from './FieldButton';

interface ChoiceFieldProps<Value> {
  label: string;
  placeholder?: string;
  choices: readonly { value: Value; label: string; note?: string }[];
  chosen: Value | null | undefined;
  onChoose: (value: Value) => void;
  error?: string;
  disabled?: boolean;
}

/** A field for one of many answers, which show in a sheet. */
export function ChoiceField<Value extends string | number>({
  choices,
  chosen,
  onChoose,
  ...field
}: ChoiceFieldProps<Value>) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <FieldButton
        {...field}
        value={choices.find(({ value }) => value === chosen)?.label ?? ''}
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
