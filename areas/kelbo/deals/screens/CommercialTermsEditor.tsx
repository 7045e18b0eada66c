/*
 * Renders the form in which a deal's commercial terms are typed: scope, delivery terms, expiry and
 * a list of line items. It holds no state of its own; the parent passes `form` and a `setForm`
 * that takes a function from the current form to the next one. Edits go through such functions, so
 * quick successive ones build on each other instead of on the form of the last render. Quantities,
 * prices and the expiry remain plain text here, so half-typed values are fine.
 */
import { termLimits } from '@/contract/kelbo/terms';
import { Button } from '@/ui/Button';
import { FieldGroup, FieldRow, PromptField } from '@/ui/forms/FieldGroup';
import { baseLine, type CommercialTermsForm } from '../terms';

interface ExpiryFieldProps {
  value: string;
  onChange: (text: string) => void;
}

/**
 * The limit of 16 characters is exactly the length of the prompted pattern: 10 for the date, 1 for
 * the space and 5 for the time, as in 2031-04-09 17:30. Nothing is parsed here; the text goes back
 * as typed.
 */
export const ExpiryField = ({ value, onChange }: ExpiryFieldProps) => (
  <PromptField
    prompt="Valid until (YYYY-MM-DD HH:mm, local time)"
    maxLength={16}
    value={value}
    onChangeText={onChange}
  />
);

interface CommercialTermsEditorProps {
  form: CommercialTermsForm;
  setForm: (change: (form: CommercialTermsForm) => CommercialTermsForm) => void;
  currency: string;
  /** Concerns only its buttons: nobody has to wait with typing. */
  disabled: boolean;
}

export function CommercialTermsEditor({
  form,
  setForm,
  currency,
  disabled,
}: CommercialTermsEditorProps) {
  const { scope, deliveryTerms, expiresAt, lines } = form;
  const set = (changes: Partial<CommercialTermsForm>) => setForm((now) => ({ ...now, ...changes }));
  return (
    <>
      <FieldGroup>
        <PromptField
          multiline
          prompt="Quotation scope"
          maxLength={termLimits.scope}
          value={scope}
          onChangeText={(text) => set({ scope: text })}
        />
        <PromptField
          multiline
          prompt="Delivery terms"
          maxLength={termLimits.deliveryTerms}
          value={deliveryTerms}
          onChangeText={(text) => set({ deliveryTerms: text })}
        />
        <ExpiryField value={expiresAt} onChange={(text) => set({ expiresAt: text })} />
      </FieldGroup>
      {lines.map(({ key, label, quantity, price }, index) => {
        // Counts by position, while edits and removal go by `key`. Removing item 1 of three turns
        // item 2 into Item 1, yet its fields keep their identity.
        const name = `Item ${index + 1}`;
        const change = (changes: object) =>
          setForm((now) => ({
            ...now,
            lines: now.lines.map((line) => (line.key === key ? { ...line, ...changes } : line)),
          }));
        // With a single line left its remove button is gone, so this form can't empty the list.
        return (
          <FieldGroup key={key}>
            <PromptField
              prompt={`${name} description`}
              maxLength={termLimits.label}
              value={label}
              onChangeText={(text) => change({ label: text })}
            />
            <FieldRow shares={[5, 7]}>
              <PromptField
                prompt={`${name} quantity`}
                inputMode="numeric"
                maxLength={7}
                value={quantity}
                onChangeText={(text) => change({ quantity: text })}
              />
              <PromptField
                prompt={`${name} unit price (${currency})`}
                inputMode="decimal"
                maxLength={20}
                value={price}
                onChangeText={(text) => change({ price: text })}
              />
            </FieldRow>
            {lines.length > 1 && (
              <Button
                compact
                kind="link"
                label={`Remove item ${index + 1}`}
                disabled={disabled}
                onPress={() =>
                  setForm((now) => ({
                    ...now,
                    lines: now.lines.filter((line) => line.key !== key),
                  }))
                }
              />
            )}
          </FieldGroup>
        );
      })}
      {lines.length < termLimits.lines && (
        <Button
          compact
          kind="outlined"
          label="Add line item"
          disabled={disabled}
          onPress={() => setForm((now) => ({ ...now, lines: [...now.lines, baseLine()] }))}
        />
      )}
    </>
  );
}
