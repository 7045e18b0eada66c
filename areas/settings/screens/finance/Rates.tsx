/*
 * Draws the VAT and service tabs through one shared layout: a switch with a rate field under it.
 * Each tab binds its own fields of the finance form and passes values and setters down, so the
 * layout keeps no state. A rate stays the text that was typed, and isRate judges it on each
 * render; a bad value brings up the error line but is still stored in the form.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { Card } from '@/ui/Card';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { financeForm, isRate, vanticStays } from '../../finance/globalFinance';
import { SettingGroup } from '../SettingGroup';
import { useSettings } from '../shell/useSettings';

interface RateTabProps {
  /** For those who may only look. */
  isFixed: boolean;
}

/**
 * Switching VAT off hides the rate field but leaves vatPercent in the form, so the same rate is
 * back when it is switched on again.
 */
export function VatRate({ isFixed }: RateTabProps) {
  const form = financeForm(useSettings());
  const { vatEnabled, vatPercent } = useStore(form);
  return (
    <Rate
      isFixed={isFixed}
      caption="VAT"
      title="Enable VAT by Default"
      note="Services may still disable VAT per transaction."
      isOn={vatEnabled}
      onSwitch={(isOn) => form.setState({ vatEnabled: isOn })}
      label="Global VAT Rate (%)"
      placeholder="e.g. 7.5"
      percent={vatPercent}
      onType={(text) => form.setState({ vatPercent: text })}
    />
  );
}

/**
 * This charge cannot be switched off here: isOn is fixed to true, so the rate field always shows,
 * and a touch of the switch only brings up vanticStays as an error message.
 */
export function ServiceRate({ isFixed }: RateTabProps) {
  const page = useSettings();
  const form = financeForm(page);
  const { vanticPercent } = useStore(form);
  return (
    <Rate
      isFixed={isFixed}
      caption="Services"
      title="Vantic"
      note={'Brovik Manager Service Charge\nBasis: Labour · Payer: Client'}
      isOn
      onSwitch={() => page.showMsg(vanticStays, 'error')}
      label="Vantic Rate (%)"
      placeholder="e.g. 2"
      percent={vanticPercent}
      onType={(text) => form.setState({ vanticPercent: text })}
    />
  );
}

interface RateProps extends RateTabProps {
  caption: string;
  title: string;
  note: string;
  isOn: boolean;
  /**
   * Gets the wanted value but need not accept it, since the switch is drawn from isOn.
   */
  onSwitch: (isOn: boolean) => void;
  label: string;
  placeholder: string;
  /**
   * Without the percent sign, which the field draws at its right end.
   */
  percent: string;
  onType: (text: string) => void;
}

/**
 * What is not picked out by name, here label and placeholder, goes on to the text field. A prop
 * added to RateProps has to be picked out too, unless it is meant for that field.
 */
const Rate = ({
  isFixed,
  caption,
  title,
  note,
  isOn,
  onSwitch,
  percent,
  onType,
  ...field
}: RateProps) => (
  <ScrollView keyboardShouldPersistTaps="handled" style={styles.fill}>
    <SettingGroup title={caption}>
      <Card padded={false}>
        <SwitchRow
          inset
          disabled={isFixed}
          title={title}
          note={note}
          value={isOn}
          onChange={onSwitch}
        />
      </Card>
      {isOn && (
        <Card>
          <TextField
            {...field}
            inputMode="decimal"
            editable={!isFixed}
            value={percent}
            onChangeText={onType}
            error={isRate(percent) ? undefined : 'Enter a number from 0 to 100.'}
            right={<Text color="mutedText">%</Text>}
          />
        </Card>
      )}
    </SettingGroup>
  </ScrollView>
);

const styles = StyleSheet.create({ fill: { flex: 1, marginBottom: spacing.small } });
