/*
 * Lays out samples of the kit's lists, placeholders, descriptions and tables for the gallery.
 * `states` puts the variants side by side in boxes, while `scenes` holds the tables, a filled one
 * above its placeholder. Loading is set by props, so no page of rows has to be fetched to show it.
 */
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { Empty } from '../basics';
import { Icon } from '../icons';
import { Box, LONG_TEXT, ManyPeople, PersonContent, Row, samplePeople } from '../samples';
import { DescriptionList, List, Skeleton, Table } from '.';

/**
 * An overlong name comes first, to show how a row deals with it next to an ordinary one.
 */
const people = [{ id: 7, name: LONG_TEXT, hasNote: false }, ...samplePeople(1)];
/**
 * The two lists without items take this only because the prop is required; they return before a
 * row is rendered.
 */
const renderItem = (person: (typeof people)[number]) => <PersonContent {...person} />;

/**
 * The first list has rows, so `isLoading` adds a loader below them, but only because
 * `fetchItemRef` is given, for which an empty function is enough. The second has no rows and shows
 * the first-page loader. The third needs both `isEndOfList` and `empty` to show its message. In
 * the next group the fixed heights give the virtual list and the repeating placeholder a bounded
 * space to fill.
 */
export default {
  states: {
    'Loading the next page, loading the first, empty': () => (
      <Row>
        <Box>
          <List items={people} renderItem={renderItem} isLoading fetchItemRef={() => {}} />
        </Box>
        <Box>
          <List items={[]} renderItem={renderItem} isLoading />
        </Box>
        <Box>
          <List
            items={[]}
            renderItem={renderItem}
            isEndOfList
            empty={<Empty icon={<Icon.Participants />} description="Nobody has read it yet" />}
          />
        </Box>
      </Row>
    ),
    '10,000 rows, placeholders, descriptions': () => (
      <Row>
        <Box height={240}>
          <ManyPeople people={samplePeople(10_000)} />
        </Box>
        <Box height={240}>
          <Skeleton.RepeateContainer>
            <Row flexFlow="row nowrap" padding={12}>
              <Skeleton.Circle />
              <Skeleton.Line />
            </Row>
          </Skeleton.RepeateContainer>
        </Box>
        <Box height={240} padding={12}>
          <DescriptionList>
            {Object.entries({ Phone: '+1 555 0100', Extension: '104', Topic: LONG_TEXT }).map(([title, text]) => (
              <DescriptionList.Item key={title}>
                <DescriptionList.Content title={title}>{text}</DescriptionList.Content>
              </DescriptionList.Item>
            ))}
          </DescriptionList>
        </Box>
      </Row>
    ),
  },
  scenes: {
    // Minutes are computed from the id, so they differ from row to row: an id of 1 gives 19, an id
    // of 2 gives 26.
    tables: () => (
      <>
        <Table>
          <Table.Header>
            <Table.Row>
              <Table.HeaderCell>Participant</Table.HeaderCell>
              <Table.HeaderCell>Time in the call</Table.HeaderCell>
            </Table.Row>
          </Table.Header>
          <Table.Body>
            {samplePeople(4).map(({ id, name }) => (
              <Table.Row key={id}>
                <Table.BodyCell>{name}</Table.BodyCell>
                <Table.BodyCell>{12 + id * 7} min</Table.BodyCell>
              </Table.Row>
            ))}
          </Table.Body>
          <Table.Footer>
            <Table.Row>
              <Table.FooterCell colSpan={2}>4 participants</Table.FooterCell>
            </Table.Row>
          </Table.Footer>
        </Table>
        <Table.Skeleton rows={3} columns={4} />
      </>
    ),
  },
} satisfies GalleryPage;
