/*
 * Draws the tab where a client is chosen and their measurements are edited and saved. The chosen
 * id and the drafts live in the worksheet slice, so a tap on a person writes there and the screen
 * redraws from what the slice then holds. With no clients it shows only the loading status and a
 * way to the clients tab. Otherwise the same picker element goes above an empty state or, once the
 * chosen id matches a client, into the measurement form, and the save button appears below the
 * page.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { Radio, RadioGroup } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { PageFooter } from '@/ui/PageFooter';
import { RevealingRow } from '@/ui/RevealingRow';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { openTab } from '../../../workspace/frame';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { clientBook, clientBookLoader } from '../../book/clientBook';
import { measurementSetup } from '../../measurements/setup';
import { saveMeasurementsToClient, sheetOf, worksheet } from '../../measurements/worksheet';
import { ClientField } from '../ClientField';
import { ClientMeasurements } from './ClientMeasurements';
import { MeasurementsTitle } from './MeasurementsTitle';

/** More are found by their names. */
const maxChips = 8;

/** The tailor's sheet: choose a client, measure, save. */
export function MeasurementsScreen() {
  const workspace = useWorkspace();
  const colors = useColors();
  const clients = useSlice(clientBook, (now) => now.clients);
  const chosenId = useSlice(worksheet, (now) => now.measurementClientId);
  // The id may be unset or match nobody in the list. Then this is undefined and the screen asks
  // whom to measure, so what is drawn for a person depends on `client` and not on the id alone.
  const client = clients.find(({ id }) => id === chosenId);
  const saving = useTask('The measurements could not be saved.');
  const drafts = useSlice(worksheet, (now) => now.drafts);
  const template = useSlice(measurementSetup, (now) => now.measurementTemplate);

  // The hooks all stand above this return. React needs the same hooks in the same order on every
  // render, and the list can go from empty to filled while the screen is open.
  if (!clients.length) {
    return (
      <WorkspacePage>
        <RecordsStatus
          loader={clientBookLoader}
          records={clients}
          empty={{
            icon: 'resize-outline',
            title: 'No clients yet',
            note: 'Measurements belong to a client: add one first.',
            children: (
              <Button compact label="Open C/C" onPress={() => openTab(workspace, 'clients')} />
            ),
          }}
        />
      </WorkspacePage>
    );
  }

  const choose = (id: string) => worksheet.change(workspace, { measurementClientId: id });
  // Eight clients still get the strip of radios; the ninth switches to the searchable field. In
  // the strip, `chosen` is -1 as long as nobody matches. The chosen chip's border turns
  // transparent instead of going away, so its size stays the same when the choice moves.
  const people =
    clients.length > maxChips ? (
      <ClientField
        label="Select Client"
        chosenId={client?.id ?? ''}
        onChoose={({ id }) => choose(id)}
      />
    ) : (
      <View style={styles.group}>
        <Text variant="label" color="softText">
          Select Client
        </Text>
        <RadioGroup>
          <RevealingRow
            chosen={clients.findIndex(({ id }) => id === chosenId)}
            style={styles.strip}
            contentContainerStyle={styles.people}
          >
            {clients.map(({ id, fullName, phone }) => (
              <Radio
                key={id}
                isChosen={id === chosenId}
                onPress={() => choose(id)}
                style={[
                  styles.person,
                  id === chosenId
                    ? { borderColor: 'transparent', backgroundColor: colors.pressed }
                    : { borderColor: colors.border },
                ]}
              >
                <Icon name="person-outline" size={20} color="mutedText" />
                <View>
                  <Text variant="label" numberOfLines={1}>
                    {fullName}
                  </Text>
                  {phone !== '' && (
                    <Text variant="caption" color="mutedText">
                      {groupNumber(phone)}
                    </Text>
                  )}
                </View>
              </Radio>
            ))}
          </RevealingRow>
        </RadioGroup>
      </View>
    );

  // The key gives each client a fresh form, so state kept inside it cannot carry over from one
  // person to the next. The footer is a sibling of the page, not its child, and so isn't part of
  // the page's own content. The title needs only the number of entries, and gets one before a
  // client is chosen, too.
  return (
    <View style={styles.fill}>
      <WorkspacePage>
        <MeasurementsTitle count={sheetOf(client, drafts, template, 'cm').entries.length} />
        {client ? (
          <ClientMeasurements key={client.id} client={client} hasOwnFields={false}>
            {people}
          </ClientMeasurements>
        ) : (
          <>
            {people}
            <EmptyState icon="resize-outline" title="Whom do you measure?" />
          </>
        )}
      </WorkspacePage>
      {client && (
        <PageFooter>
          {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
          <Button
            label="Save to Client Profile"
            busy={saving.isBusy}
            onPress={() => saving.run(() => saveMeasurementsToClient(workspace, client.id))}
          />
        </PageFooter>
      )}
    </View>
  );
}

/**
 * The strip's negative margin widens it by a gutter on both sides, and the padding inside puts
 * that gutter back: the first chip keeps its indent while the others scroll through to the strip's
 * wider edge.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  group: { gap: spacing.small },
  strip: { flexGrow: 0, marginHorizontal: -spacing.gutter },
  people: { gap: spacing.small, paddingHorizontal: spacing.gutter },
  person: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    maxWidth: 260,
    minHeight: 52,
    paddingVertical: 6,
    paddingLeft: 10,
    paddingRight: 14,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
});
