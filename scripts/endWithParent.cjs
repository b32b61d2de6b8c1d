/**
 * For `node --require`, in the test runner and each of its workers: when their parent is killed, they would go on unseen
 * for minutes, with all the browsers that they have started.
 */
process.on('disconnect', () => process.kill(process.pid, 'SIGTERM'));
