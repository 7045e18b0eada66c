/*
 * Lets a business keep its staff and see each member's share of the work. Members and the
 * half-typed form come from the `staff` slice, orders from the `orders` slice. The screen narrows
 * the orders once with `madeHere` and gives the same list to the figures at the top and to each
 * member's card, so both count the same jobs. Saving, removing and assigning are left to the
 * functions of `../staff`, which change the slices and thereby this screen.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { FieldGroup, FieldRow, PromptField } from '@/ui/forms/FieldGroup';
import { Pill } from '@/ui/records/Pill';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { ownDirection, Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { orders, ordersLoader } from '../../orders/orders';
import { getOrvantaPhoneCountryByKey } from '../../records/people/phoneCountries';
import type { BrovikStaffMember } from '../../records/people/staff';
import type { BrovikOrder } from '../../records/work/orders';
import { business, businessForm } from '../../workspace/business/business';
import { Figures } from '../../workspace/screens/Figures';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { madeHere, productionFigures } from '../production';
import {
  editStaffForm,
  openProductionForStaff,
  removeStaffProfile,
  saveStaffProfile,
  staff,
  staffLoader,
  workloadOf,
} from '../staff';
import { ProgressBar } from './ProgressBar';

/** The people who work for the business, and how much each has to do. */
export function StaffManagementScreen() {
  const workspace = useWorkspace();
  const members = useSlice(staff, (now) => now.staffProfiles);
  const everything = useSlice(orders, (now) => now.orders);
  // Memoized because each card goes through the whole list to find its member's orders; typing in
  // the form doesn't filter the orders again.
  const all = useMemo(() => madeHere(everything), [everything]);
  // These figures cover the whole business, while `workloadOf` counts for one member. "Active"
  // further down is the total less what was delivered.
  const { assigned, unassigned, delivered, ready, total } = productionFigures(all);
  // Going back means showing the settings menu again, since this page is chosen by `settingsPage`
  // and not by a route. The header's arrow and `useBack` share this function, so both ways out end
  // in the same place.
  const close = () => businessForm.change(workspace, { settingsPage: 'menu' });
  useBack(close);
  return (
    <View style={styles.fill}>
      <ScreenHeader title="Staff / Tailor Management" onBack={close}>
        <View style={styles.badge}>
          <Pill label={`${members.length} Staff`} />
        </View>
      </ScreenHeader>
      <WorkspacePage>
        <Text variant="note" color="mutedText">
          Profiles, assignment, workload and performance tracking
        </Text>
        <Figures
          isKnown={useIsKnown([staffLoader, ordersLoader], members, everything)}
          figures={[
            { label: 'Staff', value: members.length },
            { label: 'Assigned Jobs', value: assigned },
            { label: 'Unassigned', value: unassigned },
            { label: 'Completed', value: delivered },
            { label: 'Ready', value: ready },
            { label: 'Active', value: total - delivered },
          ]}
        />
        <StaffForm />
        <RecordsStatus
          loader={staffLoader}
          records={members}
          empty={{
            icon: 'people-outline',
            title: 'No staff profile yet',
            note: 'Add tailors, cutters, finishers, embroidery staff, or delivery assistants for workload tracking.',
          }}
        />
        {members.map((member) => (
          <MemberCard key={member.id} member={member} all={all} />
        ))}
      </WorkspacePage>
    </View>
  );
}

/**
 * Edits go straight to the `staff` slice, one field at a time, so the text outlives this
 * component. `saveStaffProfile` empties the form at once and puts it back if the save fails. The
 * button needs a name that isn't just spaces, the same condition under which `saveStaffProfile`
 * goes ahead. The other fields may stay blank: a code is then made up, and the role becomes
 * "Tailor".
 */
function StaffForm() {
  const workspace = useWorkspace();
  const form = useSlice(staff, (now) => now.form);
  // The dial code of the business's country only appears in the prompt. It isn't put before the
  // number that is typed.
  const { dial } = getOrvantaPhoneCountryByKey(useSlice(business, (now) => now.businessCountry));
  return (
    <Card style={styles.card}>
      <CardTitle>Create Staff Profile</CardTitle>
      <FieldGroup>
        <PromptField
          prompt="Staff / Tailor name"
          autoCapitalize="words"
          value={form.name}
          onChangeText={(name) => editStaffForm(workspace, { name })}
        />
        <FieldRow>
          <PromptField
            prompt="Staff code"
            autoCapitalize="characters"
            value={form.code}
            onChangeText={(code) => editStaffForm(workspace, { code })}
          />
          <PromptField
            prompt="Role"
            autoCapitalize="words"
            value={form.role}
            onChangeText={(role) => editStaffForm(workspace, { role })}
          />
        </FieldRow>
        <PromptField
          prompt={`Phone number e.g. 8012345678 (${dial})`}
          keyboardType="phone-pad"
          value={form.phone}
          onChangeText={(phone) => editStaffForm(workspace, { phone })}
        />
      </FieldGroup>
      <Button
        compact
        label="Save Staff Profile"
        disabled={!form.name.trim()}
        onPress={() => void saveStaffProfile(workspace)}
      />
    </Card>
  );
}

/**
 * The card gets the orders from the screen instead of reading the slice, so that all cards count
 * from one filtered list.
 */
interface MemberCardProps {
  member: BrovikStaffMember;
  /** What the business makes. */
  all: readonly BrovikOrder[];
}

/**
 * One member with their workload. "Active" includes the ready ones, so the counts don't add up to
 * "Jobs": with 4 orders, of which 2 are ready and 1 is delivered, it shows Jobs 4, Active 3, Ready
 * 2, Done 1 and 25%. Each count is its own key, which works because the words before the numbers
 * differ.
 */
function MemberCard({ member, all }: MemberCardProps) {
  const workspace = useWorkspace();
  const { total, active, ready, completed, completionRate } = workloadOf(member, all);
  // The code falls back to the id, as in `openProductionForStaff`. Blank parts are dropped when
  // these are joined, so a member without a phone number shows as "Tailor · STAFF-00042", with no
  // dot at the end.
  const about = [member.role, String(member.code || member.id), member.phone];
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Avatar name={member.name} seed={member.id} />
        <View style={styles.fill}>
          <Text variant="strong" numberOfLines={1} style={ownDirection}>
            {member.name}
          </Text>
          <Text variant="caption" color="mutedText">
            {about.filter(Boolean).join(' · ')}
          </Text>
        </View>
        <Text variant="strong">{`${completionRate}%`}</Text>
      </View>
      <ProgressBar percent={completionRate} />
      <View style={styles.counts}>
        {[`Jobs ${total}`, `Active ${active}`, `Ready ${ready}`, `Done ${completed}`].map(
          (count) => (
            <Text key={count} variant="caption" color="mutedText">
              {count}
            </Text>
          ),
        )}
      </View>
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="Assign Jobs"
          onPress={() => openProductionForStaff(workspace, member)}
        />
        <Button
          compact
          kind="danger"
          label="Remove"
          accessibilityLabel={`Remove ${member.name}`}
          onPress={() => void removeStaffProfile(workspace, member.id)}
        />
      </ButtonRow>
    </Card>
  );
}

/**
 * `fill` serves the whole screen and also the name column in a card, where it takes the room
 * between avatar and percentage, so that a long name is cut to one line instead of pushing the
 * percentage out.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  badge: { marginHorizontal: 10 },
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  counts: { flexDirection: 'row', justifyContent: 'space-between' },
});
