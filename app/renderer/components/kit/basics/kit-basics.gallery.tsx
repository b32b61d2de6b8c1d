/*
 * Exports a gallery page whose states each draw a group of the kit's basic components side by
 * side. Rows built with `Object.values` pick up a new type, size or status by themselves, while
 * special cases, such as a disabled button or an icon at the end, are written out by hand.
 */
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { GO_TO_DIRECTION, Icon } from '../icons';
import { GoToButton } from '../lists';
import { AvatarContainer } from '../resources';
import { Box, LONG_TEXT, Row, samplePicture } from '../samples';
import {
  AVATAR_SIZE,
  Avatar,
  BUTTON_ICON_POSITIONS,
  BUTTON_SIZES,
  BUTTON_TYPES,
  Button,
  ButtonGroup,
  DIVIDER_POSITION,
  Divider,
  Empty,
  FONT_TYPE,
  IconButton,
  Link,
  Typography,
  USER_STATUS,
  UserStatus,
} from '.';

/**
 * `satisfies` at the end checks the object against the page type without widening the type of its
 * states.
 */
export default {
  states: {
    // The group hands its `iconSize` of 20 to the three icon buttons in it. "Reload" has no
    // children, because its loader would take their place anyway. The links lead to a fragment of
    // the page itself, which counts as an own address, so the first keeps its `href` and only the
    // disabled one loses it.
    Buttons: () => (
      <Row>
        {Object.values(BUTTON_TYPES).map((type) => (
          <Button key={type} btnType={type}>
            {type}
          </Button>
        ))}
        <Button disabled>Disabled</Button>
        <Button isLoading>Sending</Button>
        <Button size={BUTTON_SIZES.LARGE} icon={<Icon.Download />}>
          Download
        </Button>
        <Button
          size={BUTTON_SIZES.SMALL}
          btnType={BUTTON_TYPES.SECONDARY}
          icon={<Icon.ArrowRight />}
          iconPosition={BUTTON_ICON_POSITIONS.END}
        >
          Next
        </Button>
        <ButtonGroup iconSize={20}>
          <IconButton aria-label="Reply">
            <Icon.Reply />
          </IconButton>
          <IconButton aria-label="Forward" disabled>
            <Icon.Forward />
          </IconButton>
          <Divider position={DIVIDER_POSITION.VERTICAL} flexible />
          <IconButton aria-label="Reload" isLoading />
        </ButtonGroup>
        <GoToButton />
        <GoToButton direction={GO_TO_DIRECTION.RIGHT} />
        <Link href="#kit">A link</Link>
        <Link href="#kit" disabled>
          Disabled
        </Link>
      </Row>
    ),
    // Baseline alignment puts the different type sizes on one line for comparison. The fixed width
    // of 300 pixels gives `withoutWrap` a limit to work against.
    Type: () => (
      <Row alignItems="baseline">
        {Object.values(FONT_TYPE).map((type) => (
          <Typography key={type} typographyType={type}>
            {type}
          </Typography>
        ))}
        <Typography withoutWrap color="var(--color-descr)" style={{ width: 300 }}>
          {LONG_TEXT}
        </Typography>
      </Row>
    ),
    'Avatars (sizes, loading, none) and presence': () => (
      <Row color="var(--basic-color)">
        {Object.values(AVATAR_SIZE).map((size, index) => (
          <Avatar key={size} size={size} src={samplePicture(index)} />
        ))}
        <Avatar />
        <AvatarContainer />
        {Object.values(USER_STATUS).map((status) => (
          <UserStatus key={status} userStatusType={status} />
        ))}
      </Row>
    ),
    // Both optional parts are filled in, and the component draws the icon before the description.
    Empty: () => (
      <Box height={140}>
        <Empty icon={<Icon.Hand />} description="Nobody has raised a hand" />
      </Box>
    ),
  },
} satisfies GalleryPage;
