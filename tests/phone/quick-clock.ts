/**
 * React Native's test setup puts a mock here that records each call. React calls it thousands of
 * times for a page.
 */
performance.now = Date.now;
