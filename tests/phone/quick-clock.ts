/** The library's stand-in remembers each look at the clock, and React takes thousands for a page. */
performance.now = Date.now;
