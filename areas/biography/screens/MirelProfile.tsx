/*
 * Shows one person's professional biography as a screen with two tabs, or an empty state when the
 * reply holds no profile. A profile object made for that person keeps the reply in a store, and
 * the reply goes down to the tabs as props. It is loaded at every focus, and again when a story is
 * approved or permissions are saved further down, which comes back up through callbacks. Before a
 * profile is there, ownership is judged by comparing ids (`isOwn`); after that the reply's own
 * `owner` decides what can be edited.
 */
import { useFocusEffect, useLocalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { headlineOf } from '@/contract/biography/presentation';
import { useLeave } from '@/navigation/useLeave';
import { useAppStore } from '@/store/appStore';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Segments } from '@/ui/Segments';
import { ownDirection, Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { createProfile, type Profile } from '../profile/profile';
import type { MirelProfileReply } from '../service';
import { MirelBiographyPresentation } from './MirelBiographyPresentation';
import { ClaimList } from './profile/ClaimList';
import { OpenAttestations } from './profile/OpenAttestations';
import { MirelPresentationPermissions } from './profile/PresentationPermissions';
import { MirelStoryComposer } from './story/StoryComposer';

/** The professional biography of a person; without the parameter, of the signed-in one. */
export function MirelProfile() {
  const me = useAppStore((state) => state.user?.ovUserId ?? '');
  // The default stands in only for an absent parameter; an empty `userId` in the route stays
  // empty.
  const { userId = me } = useLocalSearchParams<{ userId?: string }>();
  // The key joins both ids, so another account or another person mounts `ProfileOf` afresh.
  // Without it the profile object, which is created once, would go on serving the former person.
  return <ProfileOf key={`${me} ${userId}`} userId={userId} isOwn={userId === me} />;
}

function ProfileOf({ userId, isOwn }: { userId: string; isOwn: boolean }) {
  // The initializer runs at mount only, so a later `userId` would be ignored here; the key set by
  // `MirelProfile` makes sure that this does not happen.
  const [profile] = useState(() => createProfile(userId));
  const { reply, problem } = useStore(profile.store);
  const router = useRouter();
  const leave = useLeave();
  // Also after the questionnaire, which adds to it.
  useFocusEffect(
    useCallback(() => {
      // The callback has to be memoized: `useFocusEffect` runs again when it gets another
      // function, so an inline one would start a new load after every render that a load itself
      // causes.
      void profile.load();
    }, [profile]),
  );
  // `close` is returned, not called: React runs it as the cleanup at unmount. It is called without
  // its object and so must not rely on `this`.
  useEffect(() => profile.close, [profile]);

  // Asked before `problem`, so a problem that arises while a profile is held leaves the biography
  // standing. Below, neither reply nor problem means still loading, while a reply without a
  // profile gives the empty state with no banner.
  if (reply?.profile) return <LoadedProfile profile={profile} reply={reply} />;
  return (
    <Screen header={<ScreenHeader title="Professional biography" onBack={leave} />}>
      {!reply && !problem ? (
        <LoadingState />
      ) : (
        <>
          {isOwn && <OpenAttestations />}
          <EmptyState icon="person-outline" title="Your professional story starts here">
            {problem !== '' && (
              <View style={styles.problem}>
                <Banner kind="warning" message={problem} />
                <Button
                  compact
                  kind="quiet"
                  label="Try again"
                  onPress={() => void profile.load()}
                />
              </View>
            )}
            {isOwn && <Button label="Start My Story" onPress={() => router.push('/mirel')} />}
          </EmptyState>
        </>
      )}
    </Screen>
  );
}

interface LoadedProps {
  profile: Profile;
  reply: MirelProfileReply;
}

type ProfileTab = 'mirel' | 'timeline';

/**
 * `MirelTab` stays mounted under both tabs because it has state to lose. `TimelineTab` has none
 * and is mounted only when chosen.
 */
function LoadedProfile({ profile, reply }: LoadedProps) {
  const [tab, setTab] = useState<ProfileTab>('mirel');
  // The fallbacks further down use `||`, not `??`, because these fields may be empty strings: an
  // empty `display_name` with a filled `owner_name` shows the latter, and with both empty the
  // fixed text is shown.
  const { display_name, owner_name, professional_headline } = reply.profile ?? {};
  return (
    <Screen
      header={
        <ProfileHeader
          name={display_name || owner_name || 'Orvanta Professional'}
          headline={
            professional_headline || headlineOf(reply.claims) || 'Professional story in progress'
          }
        />
      }
    >
      <Segments<ProfileTab>
        selected={tab}
        onSelect={setTab}
        segments={[
          { value: 'mirel', label: 'Mirel' },
          { value: 'timeline', label: 'Timeline' },
        ]}
      />
      {/* Hidden rather than closed: the owner may have typed something. */}
      <View style={[styles.tab, tab !== 'mirel' && styles.hidden]}>
        <MirelTab profile={profile} reply={reply} />
      </View>
      {tab === 'timeline' && <TimelineTab entries={reply.timeline} />}
    </Screen>
  );
}

/**
 * Takes the place of `ScreenHeader` once there is a profile. Both texts are cut to one line, so a
 * long headline cannot push the content down.
 */
function ProfileHeader({ name, headline }: { name: string; headline: string }) {
  const colors = useColors();
  const leave = useLeave();
  return (
    <View style={styles.header}>
      <IconButton icon="arrow-back" label="Back" color="text" onPress={leave} />
      <View style={[styles.avatar, { backgroundColor: colors.raised }]}>
        <Icon name="person" size={20} color="mutedText" />
      </View>
      <View style={styles.words}>
        <Text variant="strong" numberOfLines={1} accessibilityRole="header" style={ownDirection}>
          {name}
        </Text>
        <Text variant="note" color="mutedText" numberOfLines={1} style={ownDirection}>
          {headline}
        </Text>
      </View>
    </View>
  );
}

/**
 * For the owner this adds the open questions, the permissions, the composer and the handler for
 * privacy; any other viewer gets only the presentation, or a note in its place, and the claims.
 */
function MirelTab({ profile, reply }: LoadedProps) {
  const router = useRouter();
  // Folding the composer away unmounts it, whereas `approvals` lives here and survives. Opened
  // again after an approval, the composer therefore has the permissions below it at once.
  const [isComposing, setComposing] = useState(false);
  // A count and not a flag, since the permissions load again whenever the value changes: a second
  // approval takes it from 1 to 2, where a flag would stay true and go unnoticed.
  const [approvals, setApprovals] = useState(0);
  const { owner, biographyPresentation, claims } = reply;
  // An approval has two effects: the raised count makes the permissions look for the newly
  // approved version, and the load fetches a reply that can carry the new presentation.
  const noteApproval = () => {
    setApprovals((count) => count + 1);
    void profile.load();
  };
  // One element with two possible places. With the composer closed, or open with 0 approvals, it
  // stands above the claims; open with 1 or more, it is handed to the composer instead. The move
  // mounts it anew, so it begins with a fresh session.
  const permissions = (
    <MirelPresentationPermissions approvals={approvals} onSaved={() => void profile.load()} />
  );
  // The next step stands where the story was approved.
  const isNext = isComposing && approvals > 0;
  return (
    <>
      {owner && <OpenAttestations />}
      {biographyPresentation ? (
        <MirelBiographyPresentation data={biographyPresentation} />
      ) : (
        <Card style={styles.card}>
          <Text variant="strong">Professional biography</Text>
          <Text variant="note" color="softText">
            No owner-approved biography presentation is currently available for this viewer.
            {claims.length > 0 &&
              ' Professional claims are shown separately below with their Mirel trust classifications.'}
          </Text>
        </Card>
      )}
      {owner && (
        <>
          {!isNext && permissions}
          <Button
            compact
            kind="link"
            label="Preview Concept A using fictional biography"
            onPress={() => router.push('/mirel-design-preview')}
          />
        </>
      )}
      <ClaimList claims={claims} onPrivacy={owner ? profile.choosePrivacy : undefined} />
      {owner && (
        <>
          <Button label="Continue My Story" onPress={() => router.push('/mirel')} />
          <Button
            kind="quiet"
            label={isComposing ? 'Hide My Professional Story' : 'Review My Professional Story'}
            trailingIcon={isComposing ? 'chevron-up' : 'chevron-down'}
            onPress={() => setComposing(!isComposing)}
          />
          {isComposing && (
            <MirelStoryComposer
              claimsVersion={reply}
              onApprovedChanged={noteApproval}
              afterApproval={isNext && permissions}
            />
          )}
        </>
      )}
    </>
  );
}

/**
 * Entries keep the order of the reply and dates are printed as they come. A start of 2019 and an
 * end of 2021 read "2019 — 2021"; with an empty end only "2019" is shown.
 */
const TimelineTab = ({ entries }: { entries: MirelProfileReply['timeline'] }) => (
  <>
    <Text variant="heading">My Professional Timeline</Text>
    {entries.map(({ id, start_date, end_date, title, organization }) => (
      <View key={id}>
        <Text variant="label" color="accent">
          {start_date}
          {end_date !== '' && ` — ${end_date}`}
        </Text>
        <Text variant="strong">{title}</Text>
        {organization !== '' && (
          <Text variant="note" color="mutedText">
            {organization}
          </Text>
        )}
      </View>
    ))}
    {!entries.length && (
      <EmptyState
        icon="time-outline"
        title="Timeline entries will appear as your professional story develops."
      />
    )}
  </>
);

/**
 * `hidden` takes a tab out of the layout while its components, and what was typed in them, stay
 * alive. `words` fills the rest of the header row, which gives the one-line texts a width to be
 * cut at.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: 60,
    paddingLeft: spacing.small,
    paddingRight: spacing.gutter,
  },
  avatar: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 44,
    height: 44,
    borderRadius: radii.round,
  },
  words: { flex: 1 },
  tab: { gap: spacing.gutter },
  hidden: { display: 'none' },
  card: { gap: spacing.tiny },
  problem: { gap: spacing.small, marginBottom: spacing.snug },
});
