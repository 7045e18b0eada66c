/*
 * Shows a business to its owner in tabs, and lets the profile and the branches be edited in place.
 * The store from ownBusinessPanels holds what has been opened for editing, with null for plain
 * reading, while useDraft holds only the fields changed since. The forms show the opened values
 * with those changes laid over them, and saving passes the merged result on together with
 * dropEdits. Whether editing is offered at all follows from the review state of the business.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatDay } from '@/base/dates';
import { countryWithCode } from '@/contract/countries';
import type { KelboOwnedBusiness } from '@/contract/kelbo/ownBusinesses';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { CountryField } from '@/ui/forms/CountryField';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { joined } from '../../network/matches';
import { draftName } from '../../workspace/desk';
import { getKelboDashboardReviewState } from '../../workspace/reviewState';
import { PanelInput } from '../../workspace/screens/kit';
import { useDesk, useIsDeskBusy } from '../../workspace/screens/useDesk';
import {
  type BranchEdit,
  type BusinessProfileEdit,
  isEditable,
  newBranch,
  ownBusinessPanels,
  type PanelTab,
  saveBranch,
  saveProfile,
} from '../ownBusinesses';

/**
 * The tabs all take the same props, which lets ownBusinessTabs keep them in one record. That
 * record is typed by PanelTab, so a tab name without a component doesn't compile.
 */
export interface PanelProps {
  business: KelboOwnedBusiness;
}

/**
 * Plain text until a profile is open in the store, then inputs in its place. The legal name is an
 * input only while the verification level is pending; otherwise it stays text even during editing.
 * The registration country and number can't be changed here.
 */
function Details({ business }: PanelProps) {
  const desk = useDesk();
  const isBusy = useIsDeskBusy();
  const panels = ownBusinessPanels(desk);
  // The values as they were when the edit button was pressed, or null while reading. That button
  // fills in the waiting name before the trading name, so editing goes on from the name last asked
  // for and not from the one others still see.
  const opened = useStore(panels, (now) => now.profile);
  // Named after the business, so that changes typed for one don't turn up in the form of another.
  const [edits, setEdits, dropEdits] = useDraft<Partial<BusinessProfileEdit>>(
    draftName(desk, `business:${business.id}`),
    {},
  );
  // Edits come last and win. With an opened category of "Bakery" and trading name "Old", edits of
  // { tradingName: 'New' } give "New" and "Bakery". While nothing is open this is null, and edits
  // still held are not shown.
  const profile = opened && { ...opened, ...edits };
  const { legal_name, trading_name, waiting_name, category, description, registration_number } =
    business;
  // Works from the latest edits and not from those of this render, so two changes in quick
  // succession are both kept.
  const change = (changes: Partial<BusinessProfileEdit>) =>
    setEdits((now) => ({ ...now, ...changes }));
  return (
    <>
      <Text variant="strong">Business details</Text>
      <Text>{`Registration country: ${countryWithCode(business.country_code)}`}</Text>
      <Text>{`Registration number: ${registration_number || 'Not supplied'}`}</Text>
      {profile && business.verification_level === 'pending' ? (
        <PanelInput
          placeholder="Legal business name"
          maxLength={180}
          value={profile.legalName}
          onChange={(legalName) => change({ legalName })}
        />
      ) : (
        <Text>{`Legal business name: ${legal_name}`}</Text>
      )}
      <WaitingName business={business} />
      {profile ? (
        <>
          <PanelInput
            placeholder="Trading name"
            maxLength={180}
            value={profile.tradingName}
            onChange={(tradingName) => change({ tradingName })}
          />
          <PanelInput
            placeholder="Business category"
            maxLength={180}
            value={profile.category}
            onChange={(next) => change({ category: next })}
          />
          <PanelInput
            multiline
            placeholder="Business description"
            maxLength={4000}
            value={profile.description}
            onChange={(next) => change({ description: next })}
          />
          <Button
            compact
            label="Save business changes"
            disabled={isBusy}
            onPress={() => saveProfile(desk, business, profile, dropEdits)}
          />
          <Button
            compact
            kind="outlined"
            label="Cancel editing"
            onPress={() => {
              // Closing alone isn't enough: the edits would still be held, and would be laid over
              // the profile the next time it is opened.
              dropEdits();
              // The store merges what it is given, so a branch that is open for editing stays
              // open.
              panels.setState({ profile: null });
            }}
          />
        </>
      ) : (
        <>
          <Text>{`Category: ${category}`}</Text>
          {description !== '' && <Text color="softText">{description}</Text>}
          {isEditable(getKelboDashboardReviewState(business)) && (
            <Button
              compact
              kind="outlined"
              label="Edit business profile"
              onPress={() =>
                panels.setState({
                  profile: {
                    id: business.id,
                    legalName: legal_name,
                    tradingName: waiting_name || trading_name,
                    category,
                    description,
                  },
                })
              }
            />
          )}
        </>
      )}
    </>
  );
}

/**
 * Shows nothing without a waiting name. The legal name stands in for an empty trading name: with
 * "Blue Door" waiting, no trading name and the legal name "BD Ltd", the text says that others see
 * “BD Ltd”.
 */
function WaitingName({ business: { waiting_name, trading_name, legal_name } }: PanelProps) {
  if (!waiting_name) return null;
  return (
    <Text color="pending">
      {`The name “${waiting_name}” is waiting for approval. Until then others see “${trading_name || legal_name}”.`}
    </Text>
  );
}

/**
 * Needs both a passport and the approved state, so a passport that is still attached to a
 * suspended business isn't shown. In the other cases isEditable chooses between the two
 * explanations.
 */
function Passport({ business }: PanelProps) {
  const { passport } = business;
  const state = getKelboDashboardReviewState(business);
  // The keys are the labels on the screen. A list that is undefined counts as empty through the
  // default in the map below, and an empty list gets no line. Two categories, Cafe and Bakery,
  // read "Categories: Cafe, Bakery".
  const lists = {
    Categories: passport?.categories,
    Capabilities: passport?.capabilities,
    'Service areas': passport?.service_areas,
  };
  return (
    <>
      <Text variant="strong">Business Passport</Text>
      {passport && state === 'approved' ? (
        <>
          <Text variant="heading">{passport.public_name}</Text>
          <WaitingName business={business} />
          <Text variant="note" color="mutedText">
            {`Issued ${formatDay(Date.parse(passport.issued_at))} · ${passport.profile_visibility}`}
          </Text>
          {passport.description !== '' && <Text color="softText">{passport.description}</Text>}
          {Object.entries(lists).map(
            ([label, values = []]) =>
              values.length > 0 && <Text key={label}>{`${label}: ${values.join(', ')}`}</Text>,
          )}
        </>
      ) : (
        <Text color="mutedText">
          {isEditable(state)
            ? 'Available after Ridaviv Ozozaz approves the business.'
            : 'Unavailable while this business is suspended or revoked.'}
        </Text>
      )}
    </>
  );
}

/**
 * The form takes the place of the list as long as the store has a branch, so only one branch is
 * edited at a time. Saved branches and a new one go through the same form.
 */
function Branches({ business }: PanelProps) {
  const panels = ownBusinessPanels(useDesk());
  const branch = useStore(panels, (now) => now.branch);
  // Governs the edit button of each branch as well as the one for adding.
  const mayEdit = isEditable(getKelboDashboardReviewState(business));
  // Puts a branch in the store, which swaps the list for the form. A listed branch is passed
  // without its status, which is shown but isn't part of an edit.
  const edit = (next: BranchEdit) => panels.setState({ branch: next });
  return (
    <>
      <Text variant="strong">Branches</Text>
      {business.branches.length === 0 && <Text color="mutedText">No branches recorded.</Text>}
      {branch ? (
        <BranchForm business={business} branch={branch} />
      ) : (
        <>
          {business.branches.map(({ id, name, address, country_code, status }) => (
            <View key={id} style={styles.record}>
              <Text variant="label">{name}</Text>
              <Text variant="note" color="mutedText">
                {`${address} · ${countryWithCode(country_code)}`}
              </Text>
              <Text variant="caption" color="mutedText">
                {status}
              </Text>
              {mayEdit && (
                <Button
                  compact
                  kind="outlined"
                  label={`Edit ${name}`}
                  onPress={() => edit({ id, name, address, country_code })}
                />
              )}
            </View>
          ))}
          {mayEdit && (
            <Button
              compact
              kind="outlined"
              label="Add branch"
              onPress={() => edit(newBranch(business))}
            />
          )}
        </>
      )}
    </>
  );
}

/**
 * Edits a branch that exists or one still to be made; the difference lies in whether the opened
 * branch came with a name.
 */
function BranchForm({ business, branch: opened }: PanelProps & { branch: BranchEdit }) {
  const desk = useDesk();
  // An opened branch without a name counts as new, and its draft is called "new" whatever its id
  // is, so half-typed values are found again after the form was left. The name is read from the
  // opened branch and not from the edits, so typing one doesn't switch to another draft midway.
  const [edits, setEdits, dropEdits] = useDraft<Partial<BranchEdit>>(
    draftName(desk, `branch:${business.id}:${opened.name ? opened.id : 'new'}`),
    {},
  );
  // The id can come from the edits too. If a new branch was begun with id "a" and is opened again
  // with id "b", the held edits bring back "a", and that is what gets saved.
  const branch = { ...opened, ...edits };
  const isBusy = useIsDeskBusy();
  const panels = ownBusinessPanels(desk);
  // The order of the spreads matters: the first change records the id, and from then on the
  // recorded one in the earlier edits wins.
  const change = (changes: Partial<BranchEdit>) =>
    // A new one keeps its id, so that it is made once.
    setEdits((now) => ({ id: branch.id, ...now, ...changes }));
  return (
    <>
      <PanelInput
        placeholder="Branch name"
        maxLength={180}
        value={branch.name}
        onChange={(name) => change({ name })}
      />
      <PanelInput
        multiline
        placeholder="Branch address"
        maxLength={500}
        value={branch.address}
        onChange={(address) => change({ address })}
      />
      <CountryField
        hidesLabel
        label="Branch country"
        value={branch.country_code}
        onChange={(code) => change({ country_code: code })}
      />
      <Button
        compact
        label="Save branch"
        disabled={isBusy}
        onPress={() => saveBranch(desk, business, branch, dropEdits)}
      />
      <Button
        compact
        kind="outlined"
        label="Cancel branch editing"
        onPress={() => {
          // The draft has to go as well as the form. Left behind, the cancelled text would fill in
          // the next new branch of this business.
          dropEdits();
          panels.setState({ branch: null });
        }}
      />
    </>
  );
}

/**
 * For reading only, whatever the review state. An empty list gets a sentence of its own, so the
 * heading doesn't stand alone.
 */
const Representatives = ({ business: { representatives } }: PanelProps) => (
  <>
    <Text variant="strong">Representatives</Text>
    {representatives.length === 0 && <Text color="mutedText">No representatives recorded.</Text>}
    {representatives.map(({ id, full_name, role_title, status }) => (
      <View key={id}>
        <Text variant="label">{full_name}</Text>
        <Text variant="note" color="mutedText">
          {joined(role_title, status)}
        </Text>
      </View>
    ))}
  </>
);

/** The parts of a business's own page. */
export const ownBusinessTabs: Record<PanelTab, (props: PanelProps) => React.ReactNode> = {
  Details,
  Passport,
  Branches,
  Representatives,
};

const styles = StyleSheet.create({ record: { gap: spacing.tiny } });
