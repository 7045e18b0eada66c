/*
 * Searches the public business directory and shows the matches page by page. Typing changes the
 * search text at once, but a new directory replaces the found one after a pause. Each directory
 * has its own search, count and list, so what an older search still returns can't end up among
 * newer results. Text and directory are held together in a store tied to the desk, outside the
 * component. The cards lead on to a profile or an enquiry through the desk's selection, or save
 * the business directly.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

import { counted } from '@/base/inWords';
import { countryWithCode } from '@/contract/countries';
import { type KelboBusiness, publicBusinesses } from '@/contract/kelbo/businesses';
import { createList } from '@/store/list';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { kelboRequest } from '../../service/kelboService';
import { select, visitState } from '../../workspace/desk';
import {
  Empty,
  Heading,
  initials,
  LoadState,
  PanelCard,
  Section,
} from '../../workspace/screens/kit';
import { useDesk, useIsDeskBusy, useMayEnquire } from '../../workspace/screens/useDesk';
import { joined, nameOf } from '../matches';
import { saveBusinessToNetwork } from '../saveBusiness';

/** In milliseconds. */
const typingPause = 300;

/**
 * Makes a directory for one search without loading anything yet; Found opens the list. The search
 * is fixed for the directory's life, so later pages are asked for with the same words as the
 * first.
 */
function openDirectory(search: string) {
  // Within this function the name hides the imported counted, which words a number. The total has
  // a store of its own, because the list's load function returns just rows and where to go on.
  const counted = createStore(() => ({ count: 0 }));
  const list = createList<KelboBusiness>({
    failure: 'Your records could not be retrieved.',
    // Runs for every page. The from value marks where the page starts, and next is passed back for
    // the list to continue with.
    async load(from) {
      const { businesses, count, next } = await kelboRequest(publicBusinesses, { search, from });
      // Sets the total that the service reports, not the number of rows loaded so far: with 45
      // matches and 20 of them on screen, the heading still says 45.
      counted.setState({ count });
      return { rows: businesses, next };
    },
  });
  return { search, counted, list };
}

/**
 * Derived from the function, so the type follows whatever openDirectory returns.
 */
type Directory = ReturnType<typeof openDirectory>;

/** What was looked for, and what was found, is still there after a look at one of them. */
const searchOf = visitState(() => ({ search: '', found: openDirectory('') }));

/** The directory of businesses. */
export function Discover() {
  const store = searchOf(useDesk());
  // The search is what the field shows now, and found is the directory for the last search that
  // was carried out. They differ while someone is typing.
  const { search, found } = useStore(store);
  const setSearch = (text: string) => store.setState({ search: text });
  useEffect(() => {
    // Spaces at the ends don't count: going from 'mill' to 'mill ' gives the same wanted text and
    // starts no new search.
    const wanted = search.trim();
    // Also ends the cycle. Setting found runs this effect again, and by then the two texts agree.
    // Undoing a change before the pause is over leaves the present results in place.
    if (wanted === found.search) return undefined;
    const timer = setTimeout(() => store.setState({ found: openDirectory(wanted) }), typingPause);
    // Every change of the text cancels the timer before it. Typing 'm', 'mi' and 'mil' with 100 ms
    // between them makes one directory, for 'mil', 300 ms after the last letter. Leaving the
    // screen cancels it too.
    return () => clearTimeout(timer);
  }, [store, search, found]);
  return (
    <>
      <Heading
        title="Discover"
        subtitle="Find verified businesses and start meaningful connections."
      />
      <SearchField
        accessibilityLabel="Search businesses"
        placeholder="Name, industry or country"
        value={search}
        onChangeText={setSearch}
      />
      <Found found={found} onClear={() => setSearch('')} />
    </>
  );
}

/** The businesses that a search finds, page by page. */
function Found({ found, onClear }: { found: Directory; onClear: () => void }) {
  const { search, counted: counter, list } = found;
  // Depends on the list, so a directory that replaces another is opened in its turn.
  useEffect(() => list.open(), [list]);
  const { count } = useStore(counter);
  const { rows, status, hasMore } = useStore(list.store);
  // Loading a further page has its own busy state, so the button can show it apart from the status
  // of the list.
  const more = useTask('The next businesses could not be loaded.');
  // The count and the empty messages wait for this; before it, a count of 0 would just mean that
  // no answer has come. Any status other than 'ready' and 'loading' is treated as a failure and
  // offers a retry.
  const isKnown = status === 'ready';
  return (
    <>
      <Section
        title="Business directory"
        aside={isKnown ? counted(count, 'business record') : ''}
      />
      {rows.map((business) => (
        <BusinessCard key={business.id} business={business} />
      ))}
      {hasMore && (
        <Button
          kind="quiet"
          label="Show more"
          busy={more.isBusy}
          onPress={() => more.run(list.loadMore)}
        />
      )}
      {!isKnown && (
        <LoadState
          authenticated
          loading={status === 'loading'}
          failed={status !== 'loading'}
          onRetry={list.refresh}
        />
      )}
      {isKnown &&
        rows.length === 0 &&
        (search ? (
          <Empty
            icon="search-outline"
            title="No matching businesses"
            detail="Try another name, category or country."
            action="Clear search"
            onPress={onClear}
          />
        ) : (
          <Empty
            icon="business-outline"
            title="No businesses available"
            detail="Verified business profiles will appear when available."
          />
        ))}
    </>
  );
}

/**
 * The levels that earn the shield and the accent colour. Another level is shown as its own text,
 * and an empty one as unavailable.
 */
const verified = ['business-verified', 'enhanced-verified'];

/**
 * The upper part opens the profile, while the buttons lie outside that touchable, so pressing one
 * doesn't open the profile as well.
 */
function BusinessCard({ business }: { business: KelboBusiness }) {
  const colors = useColors();
  const desk = useDesk();
  const isBusy = useIsDeskBusy();
  const mayEnquire = useMayEnquire(business);
  const { category, country_code, description, verification_level } = business;
  // Has a fallback because the initials and the Enquire button's accessibility label are both made
  // from it.
  const name = nameOf(business) || 'Business';
  const isVerified = verified.includes(verification_level);
  return (
    <PanelCard>
      <Touchable
        onPress={() => select(desk, { kind: 'profile', data: business })}
        style={styles.head}
      >
        <View style={[styles.initials, { backgroundColor: colors.pressed }]}>
          <Text aria-hidden variant="strong" allowFontScaling={false}>
            {initials(name)}
          </Text>
        </View>
        <View style={styles.words}>
          <Text variant="strong" numberOfLines={2}>
            {name}
          </Text>
          <Text variant="note" color="mutedText">
            {joined(category, countryWithCode(country_code))}
          </Text>
          <View style={styles.line}>
            {isVerified && <Icon name="shield-checkmark" size={14} color="accent" />}
            <Text variant="caption" color={isVerified ? 'accent' : 'mutedText'}>
              {isVerified ? 'Verified business' : verification_level || 'Verification unavailable'}
            </Text>
          </View>
        </View>
      </Touchable>
      {description !== '' && (
        <Text variant="note" color="softText" numberOfLines={3}>
          {description}
        </Text>
      )}
      <View style={styles.actions}>
        {mayEnquire && (
          <Button
            compact
            kind="outlined"
            label="Enquire"
            accessibilityLabel={`Enquire ${name}`}
            onPress={() => select(desk, { kind: 'enquire', data: business })}
            style={styles.fill}
          />
        )}
        {desk.may('relationship.manage') && (
          <IconButton
            icon="bookmark-outline"
            label="Save business"
            size={20}
            disabled={isBusy}
            onPress={() => saveBusinessToNetwork(desk, business)}
            style={[styles.save, { borderColor: colors.outline }]}
          />
        )}
      </View>
    </PanelCard>
  );
}

/**
 * In the head, the initials keep a fixed 48 by 48 square and the words take the remaining width.
 * In the actions, fill lets the Enquire button take the room that the save button leaves.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minHeight: sizes.touch,
    borderRadius: radii.small,
  },
  initials: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 48,
    height: 48,
    borderRadius: radii.medium,
  },
  words: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  actions: { flexDirection: 'row', gap: spacing.small },
  fill: { flex: 1 },
  save: { borderWidth: 1, borderRadius: radii.medium },
});
