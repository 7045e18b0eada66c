/*
 * Draws the control beside a module's name and starts the action behind it. The kind of control
 * decides between a spinner, an arrow that opens the module, nothing, and a button. Presses don't
 * wait for a result: failures are logged here, and what people see of them comes through the
 * module's record.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, useColors } from '@/ui/theme';
import {
  installOrvantaModule,
  openOrvantaModule,
  repairOrvantaModule,
  updateOrvantaModule,
} from '../moduleActions';
import type { ModuleControl } from '../moduleControl';
import type { ServiceModuleDefinition } from '../serviceModules';

interface ModuleActionProps {
  module: ServiceModuleDefinition;
  control: ModuleControl;
}

/**
 * The keys are the button texts themselves, so a changed text in the control needs the same change
 * here. Any other text, such as 'INSTALL', leads to an installation.
 */
const actions: Record<string, (module: ServiceModuleDefinition) => Promise<unknown>> = {
  UPDATE: updateOrvantaModule,
  REPAIR: repairOrvantaModule,
};

/** The card shows the result. */
async function pressButton(module: ServiceModuleDefinition, button: string): Promise<void> {
  // The press handler drops the promise, so an error has to be caught here or it would become an
  // unhandled rejection.
  try {
    await (actions[button] ?? installOrvantaModule)(module);
  } catch (error) {
    console.warn('[OrvantaServices] module install/update/repair failed', module.id, error);
  }
}

/** If it fails, the card offers a repair. */
async function open(module: ServiceModuleDefinition): Promise<void> {
  try {
    await openOrvantaModule(module);
  } catch (error) {
    console.warn('[OrvantaServices] module open failed', module.id, error);
  }
}

/** The button or spinner at the right of a module's name. */
export function ModuleAction({ module, control }: ModuleActionProps) {
  const colors = useColors();
  // The spinner takes the button's place, so nothing can be pressed while the module is busy.
  if (control.kind === 'busy') {
    return (
      <View style={styles.spinner}>
        <Spinner size={24} />
      </View>
    );
  }
  if (control.kind === 'open') {
    return (
      <Touchable
        accessibilityLabel={`Open ${module.name}`}
        feedback="fade"
        onPress={() => void open(module)}
        style={[styles.open, { backgroundColor: colors.accent }]}
      >
        <Icon name="chevron-forward" size={22} color="onAccent" />
      </Touchable>
    );
  }
  // There is nothing to press yet; the card shows the control's note instead.
  if (control.kind === 'building') return null;
  return (
    <Button
      compact
      kind={control.button === 'INSTALL' ? 'filled' : 'quiet'}
      label={control.button}
      accessibilityLabel={`Install ${module.name}`}
      onPress={() => void pressButton(module, control.button)}
    />
  );
}

const styles = StyleSheet.create({
  spinner: { padding: 10 },
  open: {
    width: sizes.touch,
    height: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.round,
  },
});
