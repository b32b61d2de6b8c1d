/*
 * Lays out samples of the kit's inputs for the gallery, grouped under `states` by caption. Each
 * entry is a function that returns a row of fields. Looks such as focus, error and loading are set
 * by props, so they show without anyone touching the page. No sample has a change handler; those
 * with text or a tick get it through `defaultValue`.
 */
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { IconButton } from '../basics';
import { DateField } from '../date-field';
import { Icon } from '../icons';
import { LONG_TEXT, Row } from '../samples';
import { Checkbox, INPUT_TYPE, SearchField, TextField } from '.';

const { OUTLINED } = INPUT_TYPE;
/**
 * Months count from zero, so 2 stands for March. A fixed day, rather than the current one, keeps
 * the filled date fields the same whenever the page is shown.
 */
const DAY = new Date(2024, 2, 15);

/**
 * `satisfies` checks the object against `GalleryPage` without widening its own type to it.
 */
export default {
  states: {
    'Text fields': () => (
      <Row display="grid" gridTemplateColumns="repeat(3, 230px)">
        <TextField labelText="Name" placeholder="As colleagues know you" required />
        <TextField labelText="Focused" defaultValue={LONG_TEXT} focused />
        <TextField labelText="Disabled" defaultValue="Anna Larsen" disabled />
        <TextField inputType={OUTLINED} labelText="Outlined" start={<Icon.Participant />} placeholder="Login" />
        <TextField
          inputType={OUTLINED}
          labelText="Focused"
          defaultValue="Anna"
          focused
          end={
            <IconButton aria-label="Copy" iconSize={16}>
              <Icon.File />
            </IconButton>
          }
        />
        <TextField inputType={OUTLINED} labelText="Error" defaultValue="anna@" focused error />
      </Row>
    ),
    'Search: idle, active, loading': () => (
      <Row display="grid" gridTemplateColumns="repeat(3, 230px)">
        <SearchField placeholder="Search" />
        <SearchField
          defaultValue="report"
          active
          endOnFocus={
            <IconButton aria-label="Period" iconSize={18}>
              <Icon.CalendarBlank />
            </IconButton>
          }
        />
        <SearchField defaultValue="report" loading />
      </Row>
    ),
    'Date fields': () => (
      <Row display="grid" gridTemplateColumns="repeat(3, 230px)">
        <DateField labelText="Empty" />
        <DateField labelText="Filled" defaultValue={DAY} />
        <DateField labelText="Disabled" defaultValue={DAY} disabled />
      </Row>
    ),
    // `defaultValue` written without a value is `true`, so the second and third boxes start
    // ticked.
    Checkboxes: () => (
      <Row gap={24}>
        <Checkbox label="Pin for everyone" />
        <Checkbox label="Notify members" defaultValue />
        <Checkbox label="Disabled" defaultValue disabled />
      </Row>
    ),
  },
} satisfies GalleryPage;
