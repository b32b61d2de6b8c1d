export { DescriptionList } from './DescriptionList';
export { GoToButton } from './GoToButton';
export { List, ListItemContent } from './List';
export { Skeleton } from './Skeleton';
export { Table, TableSkeleton } from './Table';
export { useInView } from './useInView';
export { useNextPageInView } from './useNextPageInView';
export { VirtualList } from './VirtualList';
export { VirtualRows } from './VirtualRows';
