/*
 * Lays out the message list: a skeleton or the rows in a scrolling element, and over it the
 * floating date and the button to the end. What is shown and where comes from useMessageList, and
 * this code only passes it on. Rows report their size back through measureRow.
 */
import clsx from 'clsx';
import { GoToButton, Skeleton, VirtualList } from '../../components/kit/lists';
import styles from './MessageList.module.css';
import { MessageListDay } from './MessageListDay';
import { MessageListVirtualItem } from './MessageListVirtualItem';
import { type MessageListProps, useMessageList } from './useMessageList';

function MessageListSkeleton({ isVisible }: { isVisible: boolean }) {
  if (!isVisible) return null;
  return (
    <Skeleton.RepeateContainer>
      <div className={styles.placeholder}>
        <Skeleton.Circle className={styles.placeholderAvatar} />
        <Skeleton.Line className={styles.placeholderBubble} />
      </div>
    </Skeleton.RepeateContainer>
  );
}

function MessageListNavigationButton(props: { isGoToBottomVisible: boolean; onGoToBottom(): void }) {
  // Gives false when hidden, for which React draws nothing. The arrow function keeps the click
  // event from reaching onGoToBottom as an argument.
  return props.isGoToBottomVisible && <GoToButton className={styles.goToBottom} onClick={() => props.onGoToBottom()} />;
}

/** Fills a parent of definite height. */
export function MessageList(props: MessageListProps) {
  // Here isLoading only marks the list as busy. Whether the skeleton or the rows show is up to
  // isSkeletonVisible.
  const { dataSource, scrollContainerRef, isLoading } = props;
  const list = useMessageList(props);
  // The items are the rows to draw now, and their index leads to the message in dataSource. The
  // body starts where the first of them does, or at 0 when there are none.
  const { items, isSkeletonVisible, scrollingElementsVisible, scrollingDate } = list;
  return (
    <div className={styles.frame}>
      <VirtualList
        id="message-list"
        ref={scrollContainerRef}
        role="list"
        aria-busy={isLoading || isSkeletonVisible}
        className={clsx(styles.messageList, !scrollingElementsVisible && styles.hideScroll)}
      >
        <MessageListSkeleton isVisible={isSkeletonVisible} />
        <VirtualList.Body isVisible={!isSkeletonVisible} start={items[0]?.start ?? 0} totalSize={list.size}>
          {items.map(({ key, index }) => (
            <MessageListVirtualItem
              key={key}
              ref={list.measureRow}
              index={index}
              item={dataSource[index]}
              className={styles.row}
            />
          ))}
        </VirtualList.Body>
      </VirtualList>
      {scrollingDate !== undefined && (
        <MessageListDay.Floating isVisible={scrollingElementsVisible} date={scrollingDate} />
      )}
      <MessageListNavigationButton isGoToBottomVisible={!list.isScrollAtBottom} onGoToBottom={list.scrollToBottom} />
    </div>
  );
}
