export { Icon } from './Icon';
export { ICON_TYPE, IconWrapper } from './IconWrapper';
export { CHEVRON_DIRECTION, GO_TO_DIRECTION } from './turningIcons';
