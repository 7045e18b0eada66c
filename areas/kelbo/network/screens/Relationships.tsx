/*
 * Shows the person's business relationships in two places from the same desk list. Networks is a
 * full page with headings, a way to find businesses and rows; Relations shows the same records as
 * cards. Both take the name and the standing of a relationship from the two helpers at the top, so
 * a record reads alike in either. Neither changes a relationship.
 */
import type { KelboRelationship } from '@/contract/kelbo/businesses';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { openDestination } from '../../workspace/desk';
import {
  Empty,
  Heading,
  Loaded,
  None,
  PanelCard,
  Row,
  Section,
  Surface,
} from '../../workspace/screens/kit';
import { useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { joined, nameOf } from '../matches';

/**
 * A relationship can come without its business. The empty object gives nameOf something to read
 * from, and an empty name ends as "Business relation", so a row is not left without a title.
 */
const relationOf = ({ businesses }: KelboRelationship) =>
  nameOf(businesses ?? {}) || 'Business relation';

/** The server calls what somebody only saved "save" and "saved". */
const standingOf = ({ relationship_type: type, status }: KelboRelationship) =>
  type === 'save' ? 'Saved' : joined(type, status);

/** The person's network, in Business & Networks. */
export function Networks() {
  // The rows have no press handler, so a relationship can be seen here but not opened.
  const desk = useDesk();
  const relationships = useDeskState((now) => now.relationships);
  // Shared by the search row at the top and the action of the empty list, so both lead to the same
  // place.
  const discover = () => openDestination(desk, 'Discover');
  return (
    <>
      <Heading title="Networks" subtitle="Develop and manage your business relationships." />
      <Surface>
        <Row
          icon="search-outline"
          title="Find businesses"
          detail="Discover potential business connections"
          onPress={discover}
        />
      </Surface>
      <Section title="Your relationships" />
      <Loaded section="Networks">
        {relationships.length > 0 ? (
          <Surface>
            {relationships.map((relationship, index) => (
              <Row
                key={relationship.id}
                icon="people-outline"
                divider={index > 0}
                title={relationOf(relationship)}
                detail={standingOf(relationship)}
              />
            ))}
          </Surface>
        ) : (
          <Empty
            icon="people-outline"
            title="Build your network"
            detail="Save a business from Discover to begin your business network."
            action="Find businesses"
            onPress={discover}
          />
        )}
      </Loaded>
    </>
  );
}

/** The relationships, as Clients & Relations shows them. */
export function Relations() {
  // This page belongs to the "cr" room, so its button names "bn" as the room of Discover.
  // Networks, itself a "bn" page, leaves that argument out.
  const desk = useDesk();
  // The list is not wrapped in Loaded here. An empty one is handed to None with the section
  // "Networks", the name under which the relationships are loaded. A card with neither type nor
  // status reads "Relationship · pending".
  const relationships = useDeskState((now) => now.relationships);
  return (
    <>
      {relationships.map((relationship) => (
        <PanelCard key={relationship.id}>
          <Text variant="strong">{relationOf(relationship)}</Text>
          <Text variant="note" color="mutedText">
            {standingOf(relationship) || 'Relationship · pending'}
          </Text>
        </PanelCard>
      ))}
      {relationships.length === 0 && (
        <None icon="people-outline" section="Networks" text="No relationships loaded." />
      )}
      <Button
        kind="outlined"
        label="Discover businesses"
        onPress={() => openDestination(desk, 'Discover', 'bn')}
      />
    </>
  );
}
