import { ScrollView, StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { Card } from '@/ui/Card';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { financeForm, isRate } from '../../finance/globalFinance';
import { SettingGroup } from '../SettingGroup';
import { useSettings } from '../shell/useSettings';

export function VatRate() {
  const form = financeForm(useSettings());
  const { vatEnabled, vatPercent } = useStore(form);
  return (
    <Rate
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

export function ServiceRate() {
  const form = financeForm(useSettings());
  const { vanticEnabled, vanticPercent } = useStore(form);
  return (
    <Rate
      caption="Services"
      title="Vantic"
      note={'Brovik Manager Service Charge\nBasis: Gross PI · Payer: Client'}
      isOn={vanticEnabled}
      onSwitch={(isOn) => form.setState({ vanticEnabled: isOn })}
      label="Vantic Rate (%)"
      placeholder="e.g. 2"
      percent={vanticPercent}
      onType={(text) => form.setState({ vanticPercent: text })}
    />
  );
}

interface RateProps {
  caption: string;
  title: string;
  note: string;
  isOn: boolean;
  onSwitch: (isOn: boolean) => void;
  label: string;
  placeholder: string;
  percent: string;
  onType: (text: string) => void;
}

const Rate = ({ caption, title, note, isOn, onSwitch, percent, onType, ...field }: RateProps) => (
  <ScrollView keyboardShouldPersistTaps="handled" style={styles.fill}>
    <SettingGroup title={caption}>
      <Card padded={false}>
        <SwitchRow inset title={title} note={note} value={isOn} onChange={onSwitch} />
      </Card>
      {isOn && (
        <Card>
          <TextField
            {...field}
            inputMode="decimal"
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
